import type { OperatorQuestion, RelatedMember } from '../../../src/areas/dating/replies.ts'
import type { DatingMember } from '../../../src/records/dating.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { blockUser, unblockUser } from '../../data/chats.ts'
import { events } from '../../data/datingEvents.ts'
import {
  findDatingMemberById,
  findDatingMember,
  findOrCreateDatingMember,
  datingMembers,
  relations,
  findRelation,
  type Member,
  type RelationKind,
} from '../../data/datingMembers.ts'
import { notifyApplicantOfDecision } from '../../data/notices.ts'
import { storePictureFromDataUrl } from '../../files.ts'
import { getIconTilePath } from '../../pictures/paths.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'

/** Review statuses of a dating profile: the values of `DatingMember.status`. */
const approved = 1
const rejected = 2
const underReview = 3
const disabled = 9

const getMemberAge = ({ love_age: birthYear }: DatingMember) => new Date().getFullYear() - Number(birthYear)

/** Approves or rejects a dating profile, as the operator would. Members under 18 are always rejected. */
export function approveOrRejectDatingProfile({ id, status }: Fields) {
  const member = findDatingMemberById(id)
  if (member?.status !== underReview) return refuse('这份资料不在审核中')
  const isAdult = getMemberAge(member) >= 18
  const isApproved = isAdult && Number(status) === approved
  // There is no real review, so use a sample reason when an adult's profile is rejected.
  const rejectionReason = isAdult ? '身份证照片看不清' : '未满18岁'
  member.status = isApproved ? approved : rejected
  member.no_pass = isApproved ? '' : rejectionReason
  notifyApplicantOfDecision(member.user_id, '相亲资料', isApproved, '/pages/userModule/dating/index')
  return ok(null, isApproved ? '已通过' : '已拒绝')
}

/**
 * Returns a member's profile with three counts: followed members (`followNum`), followers (`followEdNum`) and visitors
 * (`read`).
 */
function getProfileWithFollowAndVisitorCounts(member: Member): DatingMember {
  return {
    ...member,
    followNum: getRelationsFromMember(member.id, 'follows').length,
    followEdNum: getRelationsToMember(member.id, 'follows').length,
    read: getRelationsToMember(member.id, 'viewed').length,
  }
}

function toMemberListEntry({ id, love_img, love_name, love_sign }: Member, myId: number): RelatedMember {
  const isMutualFollow = Boolean(findRelation(id, myId, 'follows') && findRelation(myId, id, 'follows'))
  return { id, love_name, love_sign, love_img: love_img?.split('|'), is_each: Number(isMutualFollow) }
}

/** Converts member IDs to entries for the signed-in member's lists of followers, visitors and blocked members. */
function toMemberListEntries(memberIds: number[], myId: number) {
  return memberIds
    .map(findDatingMemberById)
    .filter((member) => member !== undefined)
    .map((member) => toMemberListEntry(member, myId))
}

const getLatestRelations = (kind: RelationKind) =>
  relations.filter((relation) => relation.kind === kind).sort((a, b) => b.at - a.at)

/** Returns a member's relations to other members, latest first. `kind` selects follows, blocks or views. */
const getRelationsFromMember = (memberId: number, kind: RelationKind) =>
  getLatestRelations(kind).filter(({ from }) => from === memberId)

/** Returns other members' relations to a member, latest first. `kind` selects follows, blocks or views. */
const getRelationsToMember = (memberId: number, kind: RelationKind) =>
  getLatestRelations(kind).filter(({ to }) => to === memberId)

/**
 * Records that one member follows, has blocked or has viewed another. If the relation already exists, updates its time.
 */
function addMemberRelation(from: number, to: number, kind: RelationKind) {
  removeMemberRelation(from, to, kind)
  relations.push({ id: nextId(), from, to, kind, at: nowInSeconds() })
}

function removeMemberRelation(from: number, to: number, kind: RelationKind) {
  const relation = findRelation(from, to, kind)
  if (relation) relations.splice(relations.indexOf(relation), 1)
}

function blockMember(me: Member, other: Member) {
  addMemberRelation(me.id, other.id, 'blocks')
  // The blocked member stops following `me`, and can't send `me` chat messages anymore.
  removeMemberRelation(other.id, me.id, 'follows')
  blockUser(me.user_id, other.user_id)
}

function unblockMember(me: Member, other: Member) {
  removeMemberRelation(me.id, other.id, 'blocks')
  unblockUser(me.user_id, other.user_id)
}

/** The action for each `status` code of a `loveUserrelation` request. */
const relationChanges: Record<number, (me: Member, other: Member) => void> = {
  1: (me, other) => addMemberRelation(me.id, other.id, 'follows'),
  2: (me, other) => removeMemberRelation(me.id, other.id, 'follows'),
  3: blockMember,
  4: unblockMember,
}

/**
 * Returns whether a member's age, height or weight is within a filter's range, such as "20|30". Without a range, every
 * value matches.
 */
function isWithinFilterRange(value: unknown, range: unknown) {
  if (!range) return true
  const [low, high] = String(range).split('|')
  return Number(value) >= Number(low) && Number(value) <= Number(high)
}

/** Returns whether a member's sex or marital status matches a filter. An empty filter matches every member. */
function matchesSexOrMaritalStatusFilter(memberCode: unknown, filterCode: unknown) {
  if (!filterCode) return true
  // Codes start at 1 in filters, but at 0 in profiles.
  return Number(memberCode) === Number(filterCode) - 1
}

/** Returns a member's province and city. */
function getMemberProvinceAndCity({ love_address }: DatingMember) {
  // New members have no address yet. Use the first member's address, so that new members also find people nearby.
  const address = love_address ?? datingMembers[0]!.love_address!
  return address.split(' ', 2).join(' ')
}

const questions = table('loveQuestions', (): (OperatorQuestion & { id: number; uid: number })[] => [
  {
    id: 1,
    uid: 101,
    content: '周末的相亲会在哪里集合？',
    create_time: hoursAgo(50),
    back_content: '老槐树下，九点有人接。',
    update_time: hoursAgo(46),
  },
  { id: 2, uid: 101, content: '能带朋友一起来吗？', create_time: hoursAgo(5), back_content: '', update_time: 0 },
])

/** Wraps an API method that only dating members may call. Other users get an error message. */
export const requireDatingMember = <Result, Params = Fields>(handler: (params: Params, me: Member) => Result) =>
  requireLogin((params: Params, { me }) => {
    const member = findDatingMember(me)
    return (member ? handler(params, member) : refuse('还没有相亲资料')) as Result & Reply<never, never>
  })

/**
 * Members may only edit fields that begin with `love_`. This protects fields such as the member's ID and review status.
 */
const editableFieldPattern = /^love_\w+$/

/** API methods for dating profiles, relations between members, and questions to the operator. */
export const datingMemberArea: Area = {
  love: {
    addLoveUser: requireLogin((_fields, { me }) => {
      findOrCreateDatingMember(me)
      return ok(null)
    }),
    getUserInfo: requireDatingMember((_params, me) => ok(getProfileWithFollowAndVisitorCounts(me))),
    getUserDetail: requireDatingMember(({ id }, me) => {
      const member = findDatingMemberById(id)
      if (!member) return refuse('没有找到这个人')
      if (member !== me) addMemberRelation(me.id, member.id, 'viewed')
      return ok({
        ...member,
        love_numbers: '',
        love_ids: '',
        love_phone: '',
        is_follow: Number(Boolean(findRelation(me.id, member.id, 'follows'))),
        is_dark: Number(Boolean(findRelation(me.id, member.id, 'blocks'))),
      })
    }),
    getUser: requireDatingMember((filter, me) => {
      const matches = datingMembers.filter(
        (member) =>
          member !== me &&
          member.status === approved &&
          !findRelation(me.id, member.id, 'blocks') &&
          (!Number(filter.is_nearby) || getMemberProvinceAndCity(member) === getMemberProvinceAndCity(me)) &&
          matchesSexOrMaritalStatusFilter(member.love_sex, filter.love_sex) &&
          matchesSexOrMaritalStatusFilter(member.love_marry, filter.love_marry) &&
          isWithinFilterRange(getMemberAge(member), filter.love_age) &&
          isWithinFilterRange(member.love_height, filter.love_height) &&
          isWithinFilterRange(member.love_weight, filter.love_weight) &&
          (!filter.love_study || member.love_study === filter.love_study) &&
          (!filter.love_constellation || member.love_constellation === filter.love_constellation),
      )
      // Show the newest members first.
      const rows = matches.reverse().map(({ id, love_img, love_sex, love_age, love_address }) => ({
        id,
        love_sex,
        love_age,
        love_address,
        love_img: love_img?.split('|')[0],
      }))
      return ok(paginate(rows, filter.page))
    }),

    updateInfo: requireDatingMember(({ key, value }, me) => {
      if (!editableFieldPattern.test(key)) return refuse('这一项不能修改')
      // The app sends `man` instead of 0, because the real server treats 0 as a missing value.
      Object.assign(me, { [key]: value === 'man' ? 0 : (value ?? '') })
      return ok(null, '修改成功')
    }),
    registerInfo: requireLogin(({ data }, { me, request }) => {
      const member = findOrCreateDatingMember(me)
      if (member.status === underReview) return refuse('资料正在审核中')
      if (member.status === disabled) return refuse('你已被禁用')
      const changes = Object.entries((data ?? {}) as DatingMember).filter(([key]) => editableFieldPattern.test(key))
      const profile = { ...member, ...Object.fromEntries(changes) } as Member
      if (!profile.love_name || !profile.love_age || !profile.love_img) return refuse('资料不完整')
      Object.assign(member, profile, { status: underReview, no_pass: '' })
      member.love_area = member.love_address?.split(' ').at(-1)
      const event = `${member.love_name} has submitted a dating profile`
      logApprovalLinks(request, event, `member?id=${member.id}`, approved, rejected)
      return ok(null, '提交成功')
    }),
    upImage: requireLogin(({ base }) => {
      const path = storePictureFromDataUrl(base, 'love')
      return path ? ok(path, '上传成功') : refuse('图片格式不对')
    }),
    checkImg: requireLogin(({ imgUrl }) => (imgUrl ? ok(null) : refuse('没有图片'))),

    loveUserrelation: requireDatingMember(({ usered_id, status }, me) => {
      const changeRelation = relationChanges[Number(status)]
      const other = findDatingMemberById(usered_id)
      if (!changeRelation || !other) return refuse('没有找到这个人')
      const isFollowRequest = Number(status) === 1
      if (isFollowRequest && findRelation(other.id, me.id, 'blocks')) return refuse('对方已拉黑')
      changeRelation(me, other)
      return ok(null)
    }),
    loveFollowList: requireDatingMember(({ type, page }, me) => {
      const showFollowers = Number(type) === 2
      const memberIds = showFollowers
        ? getRelationsToMember(me.id, 'follows').map(({ from }) => from)
        : getRelationsFromMember(me.id, 'follows').map(({ to }) => to)
      return ok(paginate(toMemberListEntries(memberIds, me.id), page))
    }),
    lookList: requireDatingMember(({ page }, me) => {
      const visitorIds = getRelationsToMember(me.id, 'viewed').map(({ from }) => from)
      return ok(paginate(toMemberListEntries(visitorIds, me.id), page))
    }),
    darkList: requireDatingMember(({ page }, me) => {
      const blockedIds = getRelationsFromMember(me.id, 'blocks').map(({ to }) => to)
      return ok(paginate(toMemberListEntries(blockedIds, me.id), page))
    }),
    upIdea: requireLogin(({ content, imgs }) => (content || imgs ? ok(null) : refuse('写点什么吧'))),

    getUserContactList: requireLogin(({ page }, { me }) =>
      ok(paginate(questions.filter(({ uid }) => uid === me.id).reverse(), page)),
    ),
    upcontent: requireLogin(({ content }, { me }) => {
      if (!String(content ?? '').trim()) return refuse('请写下你的问题')
      questions.push({
        id: nextId(),
        uid: me.id,
        content: String(content),
        create_time: nowInSeconds(),
        back_content: '',
        update_time: 0,
      })
      return ok(null, '提交成功')
    }),

    // The banner's picture already shows the event's name, so the title only says that sign-up is open.
    article: () => ok(events.map(({ id, thumb }) => ({ id, thumb, title: '正在报名' }))),
    getMenu: () =>
      ok(
        (
          [
            ['每周活动', 'calendar-heart', 'red', 'dynamic/weeklyActivity'],
            ['情感问答', 'chats-circle', 'violet', 'dynamic/emotional'],
            ['活动回顾', 'film-strip', 'amber', 'dynamic/strategy'],
            ['人气嘉宾', 'star', 'pink', `honoredGuest?articleId=${events[0]!.id}`],
            ['联系平台', 'headset', 'teal', 'urgentIssue'],
            ['我的资料', 'identification-card', 'blue', 'registrationForm'],
          ] as const
        ).map(([name, icon, tint, page]) => ({
          name,
          thumb: getIconTilePath(`${icon}-duotone`, tint),
          link: `/pages/userModule/dating/${page}`,
        })),
      ),
  },
}
