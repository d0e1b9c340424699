import { reactive } from 'vue'
import { $getUserInfo, userKnown } from '@/actions/user'
import { api, ask, type Reply } from '@/api'
import { changes } from '@/common/changes'
import { toastDone } from '@/common/feedback'
import type { UserRecord } from '@/records/user'
import { store } from '@/store'

/** Sends a change of the user, and reads him anew once it is made, so that all pages show it. */
export async function changeUser<Data, Msg>(call: Promise<Reply<Data, Msg>>) {
  const reply = await call
  if (reply.code === 1) void $getUserInfo()
  return reply
}

/**
 * A form that begins with what is known of the user and his merchant. When that comes late, what was typed meanwhile
 * stays.
 */
export function userForm<Form extends object>(start: (user: UserRecord) => Form) {
  const first = start(store.userInfo)
  const form = reactive({ ...first }) as Form
  if (!store.userInfo.id || !store.merchantKnown) {
    void userKnown().then(() => Object.assign(form, start(store.userInfo), changes(form, first)))
  }
  return form
}

/** Makes a number the user's own, if this is the code that was sent to it. */
export async function saveMobile(mobile: string, code: string) {
  if (!(await ask(api.user.code_test({ phone: mobile, code })))) return false
  if (!(await ask(changeUser(api.user.editInfo({ mobile }))))) return false
  toastDone('修改成功')
  return true
}
