import { computed, reactive, watch } from 'vue'
import { discardIfUserChanged } from '@/actions/user'
import { api, withErrorToast, toSuccessReply, needsLogin, getErrorMessage, type Reply } from '@/api'
import { createRecentChanges } from '@/api/staleData'
import { showConfirm, toast } from '@/common/feedback'
import type { Numeric } from '@/common/numeric'
import { storage } from '@/common/storage'
import { useAsyncData } from '@/components/show/useAsyncData'
import type { DatingMember } from '@/records/dating'
import { persist } from '@/runtime/persist'
import { store } from '@/store'

/** The signed-in user's dating profile. The profile is empty until it has loaded. */
export const ownProfile = computed<DatingMember>(() => store.loveInfo)

/** Unsubmitted profile changes, keyed by member ID. These drafts are kept even if the login expires. */
const profileDrafts = persist(reactive<Record<string, DatingMember>>({}), 'drafts')

/** Returns the profile changes that the signed-in user hasn't submitted yet. */
export const getOwnProfileDraft = (): DatingMember => profileDrafts[String(store.loveInfo.id)] ?? {}

/** Status of a profile that the operator is reviewing. */
const underReview = 3
/** Status 0 means that the member hasn't submitted the profile for review yet. */
const isProfileSubmitted = ({ status }: DatingMember) => Boolean(Number(status))

/** Saves the profile in the store. Despite its name, `getLoveInfo` sets the profile. */
const setOwnProfile = (profile: DatingMember) => store.getLoveInfo(profile)

/** The changes that the server has just saved. Without them, a stale profile could make the app submit old photos. */
const savedChanges = createRecentChanges<DatingMember>()
/** The profile on the server. The profile in the store also contains changes that the user hasn't saved yet. */
let savedProfile: DatingMember = {}

/** Loads the signed-in user's dating profile and adds the changes that the user hasn't submitted yet. */
async function loadOwnProfile() {
  const request = api.love.getUserInfo({})
  const reply = await discardIfUserChanged(request)
  if (reply?.code === 1 && reply.data) {
    const memberId = String(reply.data.id)
    // Once the profile is submitted, the app saves every change on the server, so the draft is obsolete.
    if (isProfileSubmitted(reply.data)) delete profileDrafts[memberId]
    savedProfile = savedChanges.applyTo(reply.data)
    setOwnProfile({ ...savedProfile, ...profileDrafts[memberId] })
  }
  // Don't return `reply`, which is undefined if a different user has since logged in.
  return request
}

/**
 * Registers the user as a dating member and loads the profile at the same time. Most users are already members, so
 * their profile needn't wait for the registration.
 */
async function sendRegistrationAndLoadProfile() {
  const [registrationReply, profileReply] = await Promise.all([api.love.addLoveUser({}), loadOwnProfile()])
  const hasFailed = registrationReply.code !== 1 && !needsLogin(registrationReply)
  if (hasFailed) toast(getErrorMessage(registrationReply))
  const hasProfile = profileReply.code === 1 && profileReply.data?.id
  // New members have no profile until they are registered, so load it again.
  return hasProfile ? profileReply : loadOwnProfile()
}

type PendingProfileReply = ReturnType<typeof sendRegistrationAndLoadProfile>
let pendingRegistration: { token?: string; reply: PendingProfileReply } | undefined

/**
 * Registers the signed-in user as a dating member, if necessary, and loads the profile. If this is already in progress,
 * returns the pending reply instead of sending the requests again.
 */
export function registerAndLoadProfile() {
  const token = storage.get('token_mobile')
  // A pending reply with another token belongs to an earlier login, so don't use it.
  if (pendingRegistration && pendingRegistration.token === token) return pendingRegistration.reply
  const reply: PendingProfileReply = sendRegistrationAndLoadProfile().finally(() => {
    const isLatest = pendingRegistration?.reply === reply
    if (isLatest) pendingRegistration = undefined
  })
  pendingRegistration = { token, reply }
  return reply
}

/** Loads the latest version of the user's profile. If there is none, creates it by registering the user as a member. */
export const loadOrCreateOwnProfile = () => (store.loveInfo.id ? loadOwnProfile() : registerAndLoadProfile())

/** Waits until the signed-in user's profile has loaded. Call this before using or changing `ownProfile`. */
export async function waitForOwnProfile() {
  if (store.login && !store.loveInfo.id) await registerAndLoadProfile()
}

/**
 * Sends a request that the server only accepts from dating members. Loads the user's profile first if necessary, which
 * also registers new users as members.
 */
export const requestAsMember = <Reply>(sendRequest: () => Promise<Reply>) => waitForOwnProfile().then(sendRequest)

/**
 * Loads the user's profile for a page that shows or edits it. `onLoad` copies the profile into the page's form. Put the
 * form into `AsyncContent`, which hides it until the profile has loaded. Otherwise the user could overwrite the profile
 * with empty values.
 *
 *     const profile = useOwnProfile((loaded) => (signature.value = loaded.love_sign ?? ''))
 *     <AsyncContent :source="profile">…</AsyncContent>
 */
export function useOwnProfile(onLoad?: (profile: DatingMember) => unknown) {
  // Logging in clears the profile. Load it again if the user logs in and returns to this page.
  watch(() => store.login, waitForOwnProfile)
  return useAsyncData(async () => {
    const reply = store.loveInfo.id ? toSuccessReply(store.loveInfo) : await registerAndLoadProfile()
    if (reply.code === 1) onLoad?.(ownProfile.value)
    return reply
  })
}

/**
 * Changes the user's profile in the app, but not on the server. If the profile hasn't been submitted for review yet,
 * also adds the changes to the draft on the phone.
 */
export function updateLocalProfile(changes: DatingMember) {
  if (!isProfileSubmitted(store.loveInfo)) {
    profileDrafts[String(store.loveInfo.id)] = { ...getOwnProfileDraft(), ...changes }
  }
  setOwnProfile({ ...store.loveInfo, ...changes })
}

/** Waits for a request that saves changes. If it succeeds, also updates the profile in the app. Returns the reply. */
async function updateLocalProfileAfterSaving<Data>(request: Promise<Reply<Data>>, changes: DatingMember) {
  const replyForCurrentUser = await discardIfUserChanged(request)
  if (replyForCurrentUser?.code === 1) {
    savedChanges.add(savedProfile, changes)
    savedProfile = { ...savedProfile, ...changes }
    updateLocalProfile(changes)
  }
  // Return the reply even if a different user has since logged in.
  return request
}

/** Saves a profile field on the server. If this succeeds, also updates the profile in the app. */
export function saveProfileField(name: keyof DatingMember, value: Numeric) {
  // The server treats 0 as a missing value, so it expects the word `man` instead.
  const valueToSend = value === 0 ? 'man' : value
  const request = api.love.updateInfo({ key: name, value: valueToSend })
  return updateLocalProfileAfterSaving(request, { [name]: value })
}

/**
 * Reloads the profile and returns whether to submit it for review. Approved members must confirm this first, because
 * they can't view other members during a new review.
 */
export async function confirmProfileSubmission() {
  // The operator may have approved the profile since the user opened the page, so load the current status.
  const reply = await withErrorToast(loadOwnProfile, { loading: true })
  if (!reply) return false
  const isApproved = Number(store.loveInfo.status) === 1
  if (!isApproved) return true
  const content = '你已通过审核。重新提交后需再次审核，审核期间无法查看其他会员。'
  return showConfirm({ title: '重新提交审核？', content, confirmText: '重新提交' })
}

/**
 * Submits the user's profile for review. Waits until the saved profile has loaded, and then calls `getData`, which
 * returns the data to submit. `answers` contains the user's input that isn't in `ownProfile` yet.
 */
export function sendProfileForReview(getData: () => DatingMember, answers: DatingMember = {}) {
  const request = requestAsMember(() => api.love.registerInfo({ data: getData() }))
  // With the new status, the app saves further changes on the server instead of in the draft. Don't reload the profile
  // to get the status, because there may be no response, or the server may still return the old profile.
  return updateLocalProfileAfterSaving(request, { ...answers, status: underReview })
}

/**
 * Options for submitting a profile with `submit`. If the server doesn't respond, the app asks the user to check the
 * review status on the status page.
 */
export const noResponseOptions = {
  noResponseMessage: '网络不太好，可能已提交，请先查看审核状态',
  statusPage: 'pages/userModule/dating/my/index',
} as const
