/*
 * Runs `submit` with canned replies and reads the toast from the DOM, to check that a success
 * closes the error message of the same action and leaves other messages alone.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { toast } from '@/common/feedback'
import { submit } from './submit'

test('closes the error message of an action once the same action succeeds, but no other message', async () => {
  let code = 0
  const reply = async (msg: string) => ({ code, msg, data: null })
  // `submit` identifies an action by the source code of `call`, so each message must be a literal
  // here. With a shared function that takes the message as a parameter, both actions would have
  // the same id.
  const pay = () => submit({ call: () => reply('余额不足') })
  const order = () => submit({ call: () => reply('店家休息') })
  /** Returns the message that is visible after some rejected and then some successful actions. */
  async function getVisibleMessage(rejectedActions: (() => unknown)[], successfulActions: (() => unknown)[]) {
    code = 0
    for (const runAction of rejectedActions) await runAction()
    code = 1
    for (const runAction of successfulActions) await runAction()
    await flushPromises()
    const toastElement = document.querySelector<HTMLElement>('.van-toast')
    const isHidden = toastElement?.style.display === 'none' || toastElement?.className.includes('leave')
    return isHidden ? '' : toastElement?.textContent
  }
  expect(await getVisibleMessage([pay], [])).toBe('余额不足')
  expect(await getVisibleMessage([pay], [pay])).toBe('')
  expect(await getVisibleMessage([pay], [order])).toBe('余额不足')
  expect(await getVisibleMessage([pay, order], [pay])).toBe('店家休息')
  // The new toast came after the error message, so the success of `pay` must not close it.
  expect(await getVisibleMessage([pay], [() => toast('有新消息'), pay])).toBe('有新消息')
})
