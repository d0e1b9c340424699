import type { OwnerRecord, PublicationRecord } from '../../../src/areas/city/community/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import { nextId, nowInSeconds } from '../../tables.ts'
import { redeemSmsCode } from '../../sms.ts'
import {
  articles,
  campaign,
  communities,
  homes,
  isSeen,
  kinds,
  members,
  posts,
  prizes,
  questions,
  surveys,
  votes,
  wins,
} from '../../data/communities.ts'
import { credit } from '../../data/credits.ts'
import { getProductsOnSale } from '../../data/products.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { shops } from '../../data/shops.ts'

const byId = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))
const within = <Row extends { area: number }>(rows: Row[], area: unknown) =>
  rows.filter((row) => row.area === Number(area))
const pageOf = <Row>(rows: Row[], page: unknown) => paginate(rows, page, 20)

/** The home with which somebody is certified in a community. */
const certified = (me: Person, area: unknown) => within(homes, area).find(({ user }) => user === me.id)
const seenHome = ({ area: _area, user: _user, ...home }: (typeof homes)[number]): OwnerRecord => home

const likesIn = (area: number) => within(posts, area).reduce((sum, { likers }) => sum + likers.length, 0)
const withLikes = (one: (typeof communities)[number]) => ({
  ...one,
  area_fabulous: one.area_fabulous + likesIn(one.id),
})

const voteRecord = ({ options: _options, earlier, voters, area: _area, ...vote }: (typeof votes)[number]) => ({
  ...vote,
  count: earlier + voters.length,
})

/** Residents see what was approved, and each of them all that is his own. */
const stateOf = ({ refused, sent }: (typeof articles)[number]) => (refused ? 2 : isSeen(sent) ? 1 : 3)
const isOwn = ({ user }: (typeof articles)[number], me?: Person) => user !== 0 && user === me?.id
const latest = <Row extends { create_time: string }>(rows: Row[]) =>
  rows.toSorted((one, other) => other.create_time.localeCompare(one.create_time))
const publication = ({
  area: _area,
  cate: _cate,
  user: _user,
  sent: _sent,
  refused: _refused,
  ...told
}: (typeof articles)[number]) => told

/** What a resident writes; nothing where something is missing. */
function written(detail: Fields, cate: number): PublicationRecord | undefined {
  const { title, details, end_time, name, phone, video } = detail
  const pictures = [detail.title_img ?? []].flat().map((path) => `,${String(path)}`)
  const end = Date.parse(String(end_time).replaceAll('-', '/')) / 1000
  if (!title || !details || (cate === kinds.groups && !(end && name && phone))) return undefined
  return {
    title: String(title),
    details: String(details),
    title_img: pictures.join(''),
    video: String(video ?? ''),
    ...(cate === kinds.groups && { end_time: end, name: String(name), phone: String(phone) }),
  }
}

const prizeOf = ({ id, prize, fetched }: (typeof wins)[number]) => {
  const { giver: _giver, ...told } = prizes[prize]!
  return { ...told, prize_id: id, is_win: 1, is_get: Number(fetched), status: fetched ? 1 : 2 }
}

const person = ({ name, picture, phone }: (typeof members.staff)[number]) => ({ name, phone, img: picture })

/** Residential communities: what is discussed, voted on, published and won in them, and who runs them. */
export const communityArea: Area = {
  owner: {
    getList({ keyword, sort, page, number }) {
      const found = communities.map(withLikes).filter(({ name }) => name.includes(String(keyword ?? '').trim()))
      if (sort) found.sort((one, other) => other.area_fabulous - one.area_fabulous)
      return ok(paginate(found, page, Number(number) || 20))
    },
    getListDetail({ small_area_id }) {
      const one = byId(communities, small_area_id)
      return one ? ok(withLikes(one)) : refuse('没有找到这个小区')
    },

    getDistxt: ({ small_area_id, type }) =>
      ok({ discuss: within(posts, small_area_id).filter((post) => post.type === Number(type)) }),
    getDisClassifyList: () => ok(within(posts, 1).filter(({ type }) => type === 2)),
    getDistxtDetail({ id }, { me }) {
      const post = byId(posts, id)
      if (!post) return refuse('没有找到这篇文章')
      const { comments, likers, area, ...distxt } = post
      const people = likers.map((liker) => findPersonById(liker)!)
      return ok({
        distxt: {
          ...distxt,
          activity_user: '程立群',
          activity_user_integral: 10,
          activity_users: [{ name: '陈桂兰' }, { name: '石大顺' }],
          activity_users_integral: 5,
        },
        comment: comments.map(({ user, ...said }) => {
          const { record } = findPersonById(user)!
          return { ...said, image: record.image, wx_name: record.user_nickname }
        }),
        fabulou: Number(likers.includes(me?.id ?? 0)),
        fabulousNum: likesIn(area),
        fabulous_count: likers.length,
        fabulous_detail: people.map(({ record, mobile }) => ({ user_nickname: record.user_nickname, mobile })),
      })
    },
    DistxtAddComment: requireLogin(({ txt_id, content }, { me }) => {
      const post = byId(posts, txt_id)
      if (!post) return refuse('没有找到这篇文章')
      if (!String(content ?? '').trim()) return refuse('评论不能为空')
      post.comments.push({ user: me.id, create_time: formatTime(nowInSeconds()), content: String(content) })
      return ok(null, '评论成功')
    }),
    doFabulous: requireLogin(({ txt_id }, { me }) => {
      const post = byId(posts, txt_id)
      if (!post) return refuse('没有找到这篇文章')
      if (post.likers.includes(me.id)) return refuse('你已经点过赞了')
      post.likers.push(me.id)
      return ok(null, '点赞成功')
    }),

    getVoteList: ({ small_area_id }) => ok(within(votes, small_area_id).map(voteRecord)),
    getVoteDetail({ vote_id }) {
      const vote = byId(votes, vote_id)
      return vote ? ok(null, { vote: voteRecord(vote) }) : refuse('没有找到这次投票')
    },
    rateDetail({ vote_id }, { me }) {
      const vote = byId(votes, vote_id)
      if (!vote) return refuse('没有找到这次投票')
      const { vote_type, vote_num, options, voters } = vote
      return ok({ bili: { vote_type, vote_num, is_vote: voters.includes(me?.id ?? 0) ? 1 : 2 }, detail: options })
    },
    CommitVote: requireLogin(({ vote_id, vote_option }, { me }) => {
      const vote = byId(votes, vote_id)
      if (!vote) return refuse('没有找到这次投票')
      const home = certified(me, vote.area)
      if (!home) return refuse('您还不是本小区的认证业主，认证后才能投票', 2)
      if (vote.end_time < nowInSeconds()) return refuse('投票已结束')
      if (vote.voters.includes(me.id)) return refuse('你已经投过票了')
      const chosen = vote.options.filter(({ choose }) => [vote_option].flat().includes(choose))
      if (!chosen.length || chosen.length > vote.vote_num) return refuse(`最多选择${vote.vote_num}项`)
      for (const option of chosen) {
        option.people++
        option.area = Math.round(option.area + home.house_area)
      }
      vote.voters.push(me.id)
      return ok(null, '投票成功')
    }),
    getUserAgreement: () =>
      ok({
        title: '业主表决须知',
        details:
          '<p>一户一票，面积另外计算。</p><p>投出的票不能更改，结果会在小区公告栏公示七天。</p><p>认证资料只用来核对业主身份。</p>',
      }),

    Owner: requireLogin(({ small_area_id }, { me }) => {
      const home = certified(me, small_area_id)
      return home ? ok(seenHome(home)) : refuse('未认证')
    }),
    water_owner: requireLogin(({ small_area_id, master }) =>
      ok({
        owner: within(homes, small_area_id)
          .filter((home) => home.master === String(master).trim())
          .map(seenHome),
      }),
    ),
    OwnerApply: requireLogin(({ small_area_id, id, approve_user_img, code }, { me }) => {
      const home = byId(within(homes, small_area_id), id)
      if (!home) return refuse('没有找到这套房产')
      if (!approve_user_img) return refuse('请上传头像照片')
      if (home.user && home.user !== me.id) return refuse('这套房产已经有人认证了')
      if (!redeemSmsCode(home.phone, code)) return refuse('验证码不正确')
      Object.assign(home, { user: me.id, approve_user_img: String(approve_user_img) })
      return ok(null, '认证成功')
    }),

    getDisworry: ({ small_area_id }) =>
      ok(
        within(questions, small_area_id)
          .toSorted((one, other) => other.asked - one.asked)
          .map(({ problem, asked, reply }) => ({
            problem,
            create_time: formatTime(asked),
            reply: reply ?? (isSeen(asked) ? '收到，已经转给物业，今天下午上门看。' : ''),
          })),
      ),
    AddDisworry: requireLogin(({ small_area_id, problem }, { me }) => {
      const area = byId(communities, small_area_id)?.id
      if (!area) return refuse('请先选择小区')
      if (!String(problem ?? '').trim()) return refuse('问题不能为空')
      questions.push({ area, user: me.id, problem: String(problem), asked: nowInSeconds() })
      return ok(null, '发布成功')
    }),

    getPrizeDetail: ({ small_area_id }) =>
      byId(communities, small_area_id)
        ? ok({ prizeSmallArea: prizes.map(({ giver: _giver, ...prize }) => prize), smallAreaOpen: campaign() })
        : refuse('这个小区没有抽奖'),
    getWinPrize: requireLogin(({ small_area_id }, { me }) => {
      const won = within(wins, small_area_id).find(({ user }) => user === me.id)
      return won ? ok(prizeOf(won)) : refuse('还没有抽奖')
    }),
    getPrize: requireLogin(({ small_area_id }, { me }) => {
      const home = certified(me, small_area_id)
      if (!home) return refuse('认证业主才能抽奖')
      const drawn = within(wins, home.area)
      if (drawn.some(({ user }) => user === me.id)) return refuse('您已经抽过奖了')
      const win = {
        id: nextId(wins),
        area: home.area,
        user: me.id,
        prize: (drawn.length + 1) % prizes.length,
        fetched: false,
      }
      const { type_name, amount } = prizes[win.prize]!
      if (type_name === '红包') credit(me.id, '抽奖红包', Math.round(amount * 100))
      wins.push(win)
      return ok(prizeOf(win))
    }),
    prizeCode: requireLogin(({ small_area_id }, { me }) => {
      const won = within(wins, small_area_id).find(({ user }) => user === me.id)
      return won ? ok({ prize: prizeOf(won), smallAreaOpen: campaign() }) : refuse('您还没有中奖')
    }),
    getCodeInfo: requireLogin(({ prize_id }) => {
      const won = byId(wins, prize_id)
      if (!won) return refuse('没有找到这个奖品')
      const { master, floor } = certified(findPersonById(won.user)!, won.area) ?? {}
      return ok({ prize: prizeOf(won), userApprove: { master, floor } })
    }),
    submitPrize: requireLogin(({ prize_id }, { me }) => {
      const won = byId(wins, prize_id)
      if (!won || prizes[won.prize]!.giver !== me.id) return refuse('只有赞助商家能登记')
      if (won.fetched) return refuse('奖品已经领走了')
      if (Number(campaign().win_time) < nowInSeconds()) return refuse('领奖时间已过')
      won.fetched = true
      return ok({ status: 1 }, '登记成功')
    }),

    getUsers: ({ small_area_id, status, page }) =>
      ok(
        pageOf(
          byId(communities, small_area_id) ? members[Number(status) === 1 ? 'branch' : 'committee'] : [],
          page,
        ).map(({ name, job, picture, points, phone }) => ({
          name,
          job,
          head_img: picture,
          integral: points,
          mobile: phone,
        })),
      ),
    getpropertys: ({ small_area_id, page }) =>
      ok(
        pageOf(byId(communities, small_area_id) ? members.staff : [], page).map((one) => ({
          ...person(one),
          position: one.job,
        })),
      ),

    getArticle: ({ small_area_id, cate_id, page }) =>
      ok(
        pageOf(
          latest(within(articles, small_area_id)).filter((one) => one.cate === Number(cate_id) && stateOf(one) === 1),
          page,
        ).map(publication),
      ),
    getArticleDetails({ id }) {
      const one = byId(articles, id)
      return one && stateOf(one) === 1 ? ok(publication(one)) : refuse('没有找到这篇文章')
    },
    myActivityDetail: requireLogin(({ small_area_id, cate_id, page }, { me }) =>
      ok(
        pageOf(
          latest(within(articles, small_area_id)).filter((one) => one.cate === Number(cate_id) && isOwn(one, me)),
          page,
        ).map((one) => ({ ...publication(one), status: stateOf(one) })),
      ),
    ),
    subActivityDetail: requireLogin(({ small_area_id, cate_id, detail = {} }, { me }) => {
      const area = byId(communities, small_area_id)?.id
      if (!area) return refuse('请先选择小区')
      const cate = Number(cate_id)
      const told = written(detail, cate)
      if (!told || ![kinds.deeds, kinds.groups, kinds.tips].includes(cate)) return refuse('请填写完整')
      const old = byId(articles, detail.id)
      if (detail.id && !(old && isOwn(old, me))) return refuse('没有找到这条发布')
      if (old && stateOf(old) === 1) return refuse('审核通过的不能再修改')
      const row = old ?? { id: nextId(articles), area, cate, user: me.id, create_time: formatTime(nowInSeconds()) }
      const sent = Object.assign(row, told, { sent: nowInSeconds(), refused: false }) as (typeof articles)[number]
      if (!old) articles.push(sent)
      return ok(null, '提交成功，等待审核')
    }),
    delArticle: requireLogin(({ id }, { me }) => {
      const one = byId(articles, id)
      if (!one || !isOwn(one, me)) return refuse('没有找到这条发布')
      articles.splice(articles.indexOf(one), 1)
      return ok(null, '删除成功')
    }),

    getSurvey: ({ small_area_id, page }, { me }) =>
      ok(
        pageOf(within(surveys, small_area_id), page).map(({ questions: _questions, answers, ...survey }) => ({
          ...survey,
          is_survey: answers[me?.id ?? 0] ? 1 : 2,
        })),
      ),
    getSurveyDetail({ id }, { me }) {
      const one = byId(surveys, id)
      if (!one) return refuse('没有找到这份测评')
      const { questions: asked, answers, ...survey } = one
      const own = answers[me?.id ?? 0]
      return ok({
        survey: { ...survey, is_survey: own ? 1 : 2 },
        question: asked.map(({ options, ...question }) => ({
          ...question,
          content: JSON.stringify(options),
          result: own ? [own[question.id] ?? []].flat() : null,
        })),
      })
    },
    addSurery: requireLogin(({ id, content }, { me }) => {
      const one = byId(surveys, id)
      if (!one) return refuse('没有找到这份测评')
      if (one.answers[me.id]) return refuse('你已经做过这个测评了')
      if (one.end_time < nowInSeconds()) return refuse('测评已截止')
      if (one.questions.some((question) => !content?.[question.id]?.length)) return refuse('请答完所有问题')
      one.answers[me.id] = content
      return ok(null, '提交成功')
    }),
  },
  merchant: {
    epidemicGoods: ({ page, keywords }) =>
      ok(
        paginate(
          getProductsOnSale().filter(
            (one) => one.classify_one === 1 && one.good_name.includes(String(keywords ?? '').trim()),
          ),
          page,
          15,
        ).map(({ id, good_img, good_name, good_introduce, good_price }) => ({
          id,
          good_img,
          good_name,
          name: good_introduce,
          good_price: good_price.toFixed(2),
        })),
      ),
    getVaccinationMerchant({ page, keywords }) {
      const word = String(keywords ?? '').trim()
      const points = shops.filter((one) => one.classify_one === 1 && !one.onlyIn && one.user_id)
      return ok(
        paginate(
          points.filter(({ merchant_name }) => merchant_name?.includes(word)),
          page,
        ).map(({ id, merchant_img, merchant_name, customer_phone, merchant_phone, merchant_address, lat, lng }) => ({
          id,
          img: merchant_img,
          merchant_name,
          merchant_phone,
          merchant_address,
          customer_phone: id === 11 ? '' : customer_phone,
          latitude: String(lat),
          longitude: String(lng),
        })),
      )
    },
  },
}
