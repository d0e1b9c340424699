import type { KnownMember, PlatformQuestion } from '../../../src/areas/dating/replies.ts'
import type { DatingMember } from '../../../src/records/dating.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields, type Reply } from '../../area.ts'
import { storeDataUrl } from '../../files.ts'
import { hoursAgo, nextId, nowInSeconds, table } from '../../tables.ts'
import { logApprovalLinks } from '../../approvalLinks.ts'
import { getIconTilePath } from '../../pictures/paths.ts'
import { block, unblock } from '../../data/chats.ts'
import { events } from '../../data/loveEvents.ts'
import {
  findDatingMemberById,
  findDatingMember,
  findOrCreateDatingMember,
  members,
  tied,
  ties,
  type Member,
} from '../../data/loveMembers.ts'
import { notifyAboutDecision } from '../../data/notices.ts'

const [approved, refused, underReview] = [1, 2, 3]
const ageOf = ({ love_age }: DatingMember) => new Date().getFullYear() - Number(love_age)

/** The operator's answer to a profile. Nobody under 18 takes part, whatever the operator says. */
export function decideMember({ id, status }: Fields) {
  const member = findDatingMemberById(id)
  if (member?.status !== underReview) return refuse('这份资料不在审核中')
  const grownUp = ageOf(member) >= 18
  const passed = Number(status) === approved && grownUp
  Object.assign(member, {
    status: passed ? approved : refused,
    no_pass: passed ? '' : grownUp ? '身份证照片看不清' : '未满18岁',
  })
  notifyAboutDecision(member.user_id, '相亲资料', passed, '/pages/userModule/dating/index')
  return ok(null, passed ? '已通过' : '已拒绝')
}

const counted = (member: Member): DatingMember => ({
  ...member,
  followNum: ties.filter(({ from, kind }) => kind === 'follows' && from === member.id).length,
  followEdNum: ties.filter(({ to, kind }) => kind === 'follows' && to === member.id).length,
  read: ties.filter(({ to, kind }) => kind === 'seen' && to === member.id).length,
})

const known = ({ id, love_img, love_name, love_sign }: Member, me: number): KnownMember => ({
  id,
  love_name,
  love_sign,
  love_img: love_img?.split('|'),
  is_each: Number(Boolean(tied(id, me, 'follows') && tied(me, id, 'follows'))),
})
/** The others of somebody's ties, the latest first. */
const others = (me: number, kind: 'follows' | 'dark' | 'seen', side: 'from' | 'to' = 'to') =>
  ties
    .filter((tie) => tie.kind === kind && tie[side === 'to' ? 'from' : 'to'] === me)
    .sort((one, other) => other.at - one.at)
    .flatMap((tie) => {
      const member = findDatingMemberById(tie[side])
      return member ? [known(member, me)] : []
    })

function tie(from: number, to: number, kind: 'follows' | 'dark' | 'seen') {
  untie(from, to, kind)
  ties.push({ id: nextId(ties), from, to, kind, at: nowInSeconds() })
}
function untie(from: number, to: number, kind: 'follows' | 'dark' | 'seen') {
  const old = tied(from, to, kind)
  if (old) ties.splice(ties.indexOf(old), 1)
}
const changes: Record<number, (me: Member, other: Member) => void> = {
  1: (me, other) => tie(me.id, other.id, 'follows'),
  2: (me, other) => untie(me.id, other.id, 'follows'),
  // Who is shut out doesn't write either.
  3(me, other) {
    tie(me.id, other.id, 'dark')
    untie(other.id, me.id, 'follows')
    block(me.user_id, other.user_id)
  },
  4(me, other) {
    untie(me.id, other.id, 'dark')
    unblock(me.user_id, other.user_id)
  },
}

/** A range of the filter, "20|30". Without one everybody fits, also who has left that field empty. */
function within(value: unknown, range: unknown) {
  if (!range) return true
  const [low, high] = String(range).split('|')
  return Number(value) >= Number(low) && Number(value) <= Number(high)
}
/** Codes of the filter count from 1, those of the records from 0. */
const isCode = (code: unknown, wanted: unknown) => !wanted || Number(code) === Number(wanted) - 1

/** Nearby is whoever lives in the same city; who hasn't said where he lives is in this one. */
const cityOf = ({ love_address }: DatingMember) => (love_address ?? members[0]!.love_address!).split(' ', 2).join(' ')

const questions = table('loveQuestions', (): (PlatformQuestion & { id: number; uid: number })[] => [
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

/** Whoever has a member record; an app user without one is told so. */
export const asMember = <Result, Asked = Fields>(handler: (fields: Asked, me: Member) => Result) =>
  requireLogin((fields: Asked, { me }) => {
    const member = findDatingMember(me)
    return (member ? handler(fields, member) : refuse('还没有相亲资料')) as Result & Reply<never, never>
  })

const editable = /^love_\w+$/

/** Matchmaking: profiles, who looks for whom, and what members ask the operator. */
export const loveMemberArea: Area = {
  love: {
    addLoveUser: requireLogin((_fields, { me }) => {
      findOrCreateDatingMember(me)
      return ok(null)
    }),
    getUserInfo: asMember((_fields, me) => ok(counted(me))),
    getUserDetail: asMember(({ id }, me) => {
      const member = findDatingMemberById(id)
      if (!member) return refuse('没有找到这个人')
      if (member !== me) tie(me.id, member.id, 'seen')
      return ok({
        ...member,
        love_numbers: '',
        love_ids: '',
        love_phone: '',
        is_follow: Number(Boolean(tied(me.id, member.id, 'follows'))),
        is_dark: Number(Boolean(tied(me.id, member.id, 'dark'))),
      })
    }),
    getUser: asMember((wanted, me) => {
      const found = members.filter(
        (one) =>
          one !== me &&
          one.status === approved &&
          !tied(me.id, one.id, 'dark') &&
          (!Number(wanted.is_nearby) || cityOf(one) === cityOf(me)) &&
          isCode(one.love_sex, wanted.love_sex) &&
          isCode(one.love_marry, wanted.love_marry) &&
          within(ageOf(one), wanted.love_age) &&
          within(one.love_height, wanted.love_height) &&
          within(one.love_weight, wanted.love_weight) &&
          (!wanted.love_study || one.love_study === wanted.love_study) &&
          (!wanted.love_constellation || one.love_constellation === wanted.love_constellation),
      )
      const rows = found.reverse().map(({ id, love_img, love_sex, love_age, love_address }) => ({
        id,
        love_sex,
        love_age,
        love_address,
        love_img: love_img?.split('|')[0],
      }))
      return ok(paginate(rows, wanted.page))
    }),

    updateInfo: asMember(({ key, value }, me) => {
      if (!editable.test(key)) return refuse('这一项不能修改')
      // A plain 0 would count as nothing sent.
      Object.assign(me, { [key]: value === 'man' ? 0 : (value ?? '') })
      return ok(null, '修改成功')
    }),
    registerInfo: requireLogin(({ data }, { me, request }) => {
      const member = findOrCreateDatingMember(me)
      if (member.status === underReview) return refuse('资料正在审核中')
      if (member.status === 9) return refuse('你已被禁用')
      const sent = Object.entries((data ?? {}) as DatingMember).filter(([key]) => editable.test(key))
      const profile = { ...member, ...Object.fromEntries(sent) } as Member
      if (!profile.love_name || !profile.love_age || !profile.love_img) return refuse('资料不完整')
      Object.assign(member, profile, { status: underReview, no_pass: '' })
      member.love_area = member.love_address?.split(' ').at(-1)
      logApprovalLinks(request, `${member.love_name} looks for a partner`, `member?id=${member.id}`, approved, refused)
      return ok(null, '提交成功')
    }),
    upImage: requireLogin(({ base }) => {
      const path = storeDataUrl(base, 'love')
      return path ? ok(path, '上传成功') : refuse('图片格式不对')
    }),
    checkImg: requireLogin(({ imgUrl }) => (imgUrl ? ok(null) : refuse('没有图片'))),

    loveUserrelation: asMember(({ usered_id, status }, me) => {
      const change = changes[Number(status)]
      const other = findDatingMemberById(usered_id)
      if (!change || !other) return refuse('没有找到这个人')
      if (Number(status) === 1 && tied(other.id, me.id, 'dark')) return refuse('对方已拉黑')
      change(me, other)
      return ok(null)
    }),
    loveFollowList: asMember(({ type, page }, me) =>
      ok(paginate(others(me.id, 'follows', Number(type) === 2 ? 'from' : 'to'), page)),
    ),
    lookList: asMember(({ page }, me) => ok(paginate(others(me.id, 'seen', 'from'), page))),
    darkList: asMember(({ page }, me) => ok(paginate(others(me.id, 'dark'), page))),
    upIdea: requireLogin(({ content, imgs }) => (content || imgs ? ok(null) : refuse('写点什么吧'))),

    getUserContactList: requireLogin(({ page }, { me }) =>
      ok(paginate(questions.filter(({ uid }) => uid === me.id).reverse(), page)),
    ),
    upcontent: requireLogin(({ content }, { me }) => {
      if (!String(content ?? '').trim()) return refuse('请写下你的问题')
      questions.push({
        id: nextId(questions),
        uid: me.id,
        content: String(content),
        create_time: nowInSeconds(),
        back_content: '',
        update_time: 0,
      })
      return ok(null, '提交成功')
    }),

    // The picture names the event.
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
