import { computed, reactive, watch } from 'vue'
import { api, withErrorToast, toSuccessReply, needsLogin, getErrorMessage } from '@/api'
import { discardIfUserChanged } from '@/actions/user'
import { showConfirm, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { DatingMember } from '@/records/dating'
import { persist } from '@/runtime/persist'
import { store } from '@/store'

/** The signed-in user's dating profile. The profile is empty until it has loaded. */
export const ownProfile = computed<DatingMember>(() => store.loveInfo)

/** Unsubmitted profile changes, keyed by member ID. They are kept when the login expires. */
const profileDrafts = persist(reactive<Record<string, DatingMember>>({}), 'drafts')

/** Returns the changes to the signed-in user's profile that aren't submitted yet. */
export const getOwnProfileDraft = (): DatingMember => profileDrafts[String(store.loveInfo.id)] ?? {}

/** Status 0 means that the member hasn't submitted the profile for review yet. */
const isProfileSubmitted = ({ status }: DatingMember) => Boolean(Number(status))

/** Loads the signed-in user's dating profile and adds the changes that the user hasn't submitted yet. */
export async function loadOwnProfile() {
  const request = api.love.getUserInfo({})
  const reply = await discardIfUserChanged(request)
  if (reply?.code === 1 && reply.data) {
    const memberId = String(reply.data.id)
    // After the profile is submitted, the app saves every change on the server. The draft is obsolete then.
    if (isProfileSubmitted(reply.data)) delete profileDrafts[memberId]
    store.getLoveInfo({ ...reply.data, ...profileDrafts[memberId] })
  }
  return request
}

/** Sends both requests at once. Most users are already members, so their profile needn't wait for the registration. */
async function sendRegistrationAndLoadProfile() {
  const [registration, profile] = await Promise.all([api.love.addLoveUser({}), loadOwnProfile()])
  if (registration.code !== 1 && !needsLogin(registration)) toast(getErrorMessage(registration))
  const hasProfile = profile.code === 1 && profile.data?.id
  // A new member has no profile until the registration is complete, so load the profile again.
  return hasProfile ? profile : loadOwnProfile()
}

let pendingRegistration: { token?: string; reply: ReturnType<typeof sendRegistrationAndLoadProfile> } | undefined

/**
 * Registers the signed-in user as a dating member, if necessary, and loads the profile. Simultaneous calls share one
 * request.
 */
export function registerAndLoadProfile() {
  const token = storage.get('token_mobile')
  // A pending request with another token belongs to an earlier login, so it can't be shared.
  if (pendingRegistration && pendingRegistration.token === token) return pendingRegistration.reply
  const reply = sendRegistrationAndLoadProfile().finally(() => {
    if (pendingRegistration === registration) pendingRegistration = undefined
  })
  const registration = { token, reply }
  pendingRegistration = registration
  return reply
}

/** Loads the latest version of the user's profile. Registers the user as a dating member first if necessary. */
export const reloadOwnProfile = () => (store.loveInfo.id ? loadOwnProfile() : registerAndLoadProfile())

/** Waits until the signed-in user's profile has loaded. Call this before you read, change or submit `ownProfile`. */
export async function waitForOwnProfile() {
  if (store.login && !store.loveInfo.id) await registerAndLoadProfile()
}

/**
 * Sends a request that the server only accepts from dating members. Waits for the user's profile first, because loading
 * the profile registers new users as members.
 */
export const requestAsMember = <Reply>(sendRequest: () => Promise<Reply>) => waitForOwnProfile().then(sendRequest)

/**
 * Loads the user's profile for a page that shows or edits it. `onLoad` copies the profile into the page's fields. Put
 * these fields into `AsyncContent`, so that the user can't edit them before the profile has loaded. Saving too early
 * would overwrite the profile with empty values.
 *
 *     const profile = useOwnProfile((loaded) => (signature.value = loaded.love_sign ?? ''))
 *     <AsyncContent :source="profile">…</AsyncContent>
 */
export function useOwnProfile(onLoad?: (profile: DatingMember) => unknown) {
  // A new login clears the profile. Load it again if the user returns to this page after signing in.
  watch(() => store.login, waitForOwnProfile)
  return useAsyncData(async () => {
    const reply = store.loveInfo.id ? toSuccessReply(store.loveInfo) : await registerAndLoadProfile()
    if (reply.code === 1) onLoad?.(ownProfile.value)
    return reply
  })
}

/**
 * Changes the user's profile in the app, but not on the server. Until the user submits the profile for review, the
 * changes are also saved as a draft.
 */
export function updateLocalProfile(changes: DatingMember) {
  if (!isProfileSubmitted(store.loveInfo)) {
    profileDrafts[String(store.loveInfo.id)] = { ...getOwnProfileDraft(), ...changes }
  }
  store.getLoveInfo({ ...store.loveInfo, ...changes })
}

/** Saves one profile field on the server. If that succeeds, the profile in the app is updated too. */
export async function saveProfileField(name: keyof DatingMember, value: Numeric) {
  // The server treats 0 as a missing value and expects the word `man` instead.
  const request = api.love.updateInfo({ key: name, value: value === 0 ? 'man' : value })
  const reply = await discardIfUserChanged(request)
  if (reply?.code === 1) updateLocalProfile({ [name]: value })
  return request
}

/**
 * Returns whether the profile may be submitted for review. Asks approved members for confirmation, because they can't
 * view other members during a new review.
 */
export async function confirmProfileSubmission() {
  // The operator may have approved the profile after the user opened the page, so load the current status.
  const reply = await withErrorToast(loadOwnProfile, { loading: true })
  if (!reply) return false
  const isApproved = Number(store.loveInfo.status) === 1
  if (!isApproved) return true
  const content = '你已通过审核。重新提交后需再次审核，审核期间无法查看其他会员。'
  return showConfirm({ title: '重新提交审核？', content, confirmText: '重新提交' })
}

/**
 * Options for submitting a profile. If the server doesn't respond, the user can check on the status page whether the
 * profile is under review.
 */
export const noResponseOptions = {
  noResponseMessage: '网络不太好，可能已提交，请先查看审核状态',
  statusPage: 'pages/userModule/dating/my/index',
} as const
