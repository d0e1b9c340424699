/*
 * Serves the pages of residential communities from shared in-memory tables, whose rows mostly
 * carry the ID of their community in `area`. Handlers find rows by ID or community, check the
 * user's rights and the row's state, and then change the stored row directly, so that later
 * requests see the change. Being a verified owner means that a home carries the user's ID;
 * `OwnerApply` sets it, and voting and prize draws depend on it. Reviews of articles and replies
 * to questions aren't stored as events but follow from the time that has passed. Internal fields
 * are removed just before a reply is sent.
 */
import type { OwnerRecord, PublicationRecord } from '../../../src/areas/city/community/replies.ts'
import { formatTime } from '../../../src/common/time.ts'
import { ok, paginate, refuse, requireLogin, type Area, type Fields } from '../../area.ts'
import {
  articleCategories,
  articles,
  communities,
  createSamplePrizeDraw,
  homes,
  isReviewFinished,
  members,
  posts,
  prizes,
  questions,
  surveys,
  votes,
  wonPrizes,
} from '../../data/communities.ts'
import { creditUserBalance } from '../../data/credits.ts'
import { findPersonById, type Person } from '../../data/people.ts'
import { getAvailableProducts } from '../../data/products.ts'
import { shops } from '../../data/shops.ts'
import { redeemSmsCode } from '../../sms.ts'
import { nextId, nowInSeconds } from '../../tables.ts'

type Community = (typeof communities)[number]
type Home = (typeof homes)[number]
type Vote = (typeof votes)[number]
type Article = (typeof articles)[number]
type WonPrize = (typeof wonPrizes)[number]

/**
 * Converts the ID because requests may send it as text: '12' finds row 12. A missing ID becomes
 * NaN, which equals nothing, so the result is undefined.
 */
const findById = <Row extends { id: number }>(rows: Row[], id: unknown) => rows.find((row) => row.id === Number(id))
/**
 * A missing or non-numeric community ID gives an empty list, not the rows of all communities.
 */
const filterByCommunity = <Row extends { area: number }>(rows: Row[], communityId: unknown) =>
  rows.filter((row) => row.area === Number(communityId))
const getPageOf20Rows = <Row>(rows: Row[], page: unknown) => paginate(rows, page, 20)

/** Finds the user's home in a community, if the user is verified as its owner. */
function findHomeOfVerifiedOwner(owner: Person, communityId: unknown) {
  const communityHomes = filterByCommunity(homes, communityId)
  // Returns the first match if the user owns several homes in the community.
  return communityHomes.find(({ user }) => user === owner.id)
}
const removePrivateHomeFields = ({ area: _area, user: _user, ...publicFields }: Home): OwnerRecord => publicFields

function countPostLikesInCommunity(communityId: number) {
  const communityPosts = filterByCommunity(posts, communityId)
  // Posts with 2, 0 and 5 likers add up to 7.
  return communityPosts.reduce((sum, { likers }) => sum + likers.length, 0)
}

/** Returns the community with the likes for its posts added to `area_fabulous`, its own number of likes. */
const addPostLikesToCommunity = (community: Community) => ({
  ...community,
  area_fabulous: community.area_fabulous + countPostLikesInCommunity(community.id),
})

/** Removes the fields that the real server doesn't return, and adds the number of voters. */
function toPublicVote({ options: _options, area: _area, initialVoterCount, voters, ...publicFields }: Vote) {
  // Starts from the sample number and adds those who voted here: 120 initial voters and 3 recorded
  // ones give 123.
  return { ...publicFields, count: initialVoterCount + voters.length }
}

const reviewStatus = { approved: 1, rejected: 2, underReview: 3 }

/**
 * A rejection counts regardless of the time. Otherwise, the status changes from under review to
 * approved as time passes, without any write to the article, so it must be calculated on each
 * request.
 */
function getArticleReviewStatus({ isRejected, submittedAt }: Article) {
  if (isRejected) return reviewStatus.rejected
  return isReviewFinished(submittedAt) ? reviewStatus.approved : reviewStatus.underReview
}

const isArticleAuthor = (article: Article, person: Person) => article.user === person.id

/** Returns a community's articles in a category, newest first. Includes articles that aren't approved. */
function getCommunityArticles(communityId: unknown, categoryId: unknown) {
  const matchingArticles = filterByCommunity(articles, communityId).filter(
    (article) => article.categoryId === Number(categoryId),
  )
  // Compares the times as text, which requires `create_time` to sort alphabetically in order of
  // time. An edit doesn't change `create_time`, so an edited article keeps its place.
  return matchingArticles.toSorted((first, second) => second.create_time.localeCompare(first.create_time))
}

/** Removes the fields that the real server doesn't return. */
function removePrivateArticleFields(article: Article) {
  const {
    area: _area,
    categoryId: _categoryId,
    user: _user,
    submittedAt: _submittedAt,
    isRejected: _isRejected,
    ...publicFields
  } = article
  return publicFields
}

/** Parses the article that a resident has submitted. Returns undefined if a required field is missing. */
function parseSubmittedArticle(fields: Fields, categoryId: number): PublicationRecord | undefined {
  const { title, details, name, phone, video } = fields
  if (!title || !details) return undefined

  // The server stores all picture paths in one string, with a comma before each path.
  const picturePaths = [fields.title_img ?? []].flat()
  // The paths may arrive as one value or as a list, and `flat` turns both into a list. 'a.jpg' and
  // 'b.jpg' become ',a.jpg,b.jpg', and no picture gives an empty string.
  const article = {
    title: String(title),
    details: String(details),
    title_img: picturePaths.map((path) => `,${String(path)}`).join(''),
    video: String(video ?? ''),
  }
  // Only interest groups need an end date and a contact person. For other categories, these fields
  // are dropped even if they were sent.
  if (categoryId !== articleCategories.interestGroups) return article

  // A date with dashes and no time would be read as UTC, while slashes make it local time. A
  // missing or unreadable date gives NaN, which the next check refuses.
  const end_time = Date.parse(String(fields.end_time).replaceAll('-', '/')) / 1000
  if (!end_time || !name || !phone) return undefined
  return { ...article, end_time, name: String(name), phone: String(phone) }
}

function findWonPrize(winner: Person, communityId: unknown) {
  const communityPrizes = filterByCommunity(wonPrizes, communityId)
  // `getPrize` allows one prize per user and community, so the first match is the only one that it
  // can have added.
  return communityPrizes.find(({ user }) => user === winner.id)
}

const collectionStatus = { collected: 1, uncollected: 2 }

/** Returns the won prize as the real server does, without the sponsor's user ID. */
function toPublicWonPrize({ id, prizeIndex, isCollected }: WonPrize) {
  // A won prize only stores a position in `prizes`. Reordering that list would change what earlier
  // winners have won.
  const { sponsorUserId: _sponsorUserId, ...prize } = prizes[prizeIndex]!
  const status = isCollected ? collectionStatus.collected : collectionStatus.uncollected
  // `prize_id` is the ID of the win, not of the kind of prize; `getCodeInfo` and `submitPrize`
  // look it up. `is_get` and `status` express the same state in two ways: 1 and 1 if collected, 0
  // and 2 if not.
  return { ...prize, prize_id: id, is_win: 1, is_get: Number(isCollected), status }
}

/** Residential communities with their posts, votes, articles, surveys, prize draws and committees. */
export const communityArea: Area = {
  owner: {
    getList({ keyword, sort, page, number: pageSize }) {
      // `map` and `filter` create a new array, so the sorting below doesn't reorder the shared
      // table. An empty keyword matches every name.
      const matchingCommunities = communities
        .map(addPostLikesToCommunity)
        .filter(({ name }) => name.includes(String(keyword ?? '').trim()))
      // Sorts by the total including likes for posts, so a like given through `doFabulous` can
      // move a community up.
      if (sort) matchingCommunities.sort((first, second) => second.area_fabulous - first.area_fabulous)
      // A page size that is missing, zero or not a number falls back to 20.
      return ok(paginate(matchingCommunities, page, Number(pageSize) || 20))
    },
    getListDetail({ small_area_id }) {
      const community = findById(communities, small_area_id)
      return community ? ok(addPostLikesToCommunity(community)) : refuse('没有找到这个小区')
    },

    getDistxt: ({ small_area_id, type }) =>
      ok({ discuss: filterByCommunity(posts, small_area_id).filter((post) => post.type === Number(type)) }),
    // Ignores the request's fields and returns the posts of type 2 in community 1.
    getDisClassifyList: () => ok(filterByCommunity(posts, 1).filter(({ type }) => type === 2)),
    getDistxtDetail({ id }, { me }) {
      const post = findById(posts, id)
      if (!post) return refuse('没有找到这篇文章')
      const { comments, likers: likerIds, area: communityId, ...distxt } = post
      // Every ID in `likers` must belong to an existing person, otherwise reading the record below
      // would fail. The same applies to the authors of comments.
      const likers = likerIds.map((likerId) => findPersonById(likerId)!)
      // `fabulousNum` counts the likes for all posts in the community, while `fabulous_count`
      // counts only those for this post. Visitors who aren't logged in are looked up with ID 0.
      return ok({
        distxt: {
          ...distxt,
          activity_user: '程立群',
          activity_user_integral: 10,
          activity_users: [{ name: '陈桂兰' }, { name: '石大顺' }],
          activity_users_integral: 5,
        },
        comment: comments.map(({ user, ...comment }) => {
          const { record } = findPersonById(user)!
          return { ...comment, image: record.image, wx_name: record.user_nickname }
        }),
        fabulou: Number(likerIds.includes(me?.id ?? 0)),
        fabulousNum: countPostLikesInCommunity(communityId),
        fabulous_count: likerIds.length,
        fabulous_detail: likers.map(({ record, mobile }) => ({ user_nickname: record.user_nickname, mobile })),
      })
    },
    DistxtAddComment: requireLogin(({ txt_id, content }, { me }) => {
      const post = findById(posts, txt_id)
      if (!post) return refuse('没有找到这篇文章')
      // Refuses comments that consist only of spaces. Accepted comments are stored with their
      // original spacing.
      if (!String(content ?? '').trim()) return refuse('评论不能为空')
      post.comments.push({ user: me.id, create_time: formatTime(nowInSeconds()), content: String(content) })
      return ok(null, '评论成功')
    }),
    doFabulous: requireLogin(({ txt_id }, { me }) => {
      const post = findById(posts, txt_id)
      if (!post) return refuse('没有找到这篇文章')
      // Keeps each user at most once in `likers`, because its length serves as the number of
      // likes.
      if (post.likers.includes(me.id)) return refuse('你已经点过赞了')
      post.likers.push(me.id)
      return ok(null, '点赞成功')
    }),

    getVoteList: ({ small_area_id }) => ok(filterByCommunity(votes, small_area_id).map(toPublicVote)),
    getVoteDetail({ vote_id }) {
      const vote = findById(votes, vote_id)
      // The vote is passed as the second argument of `ok`, where other methods pass a message; the
      // data stays null.
      return vote ? ok(null, { vote: toPublicVote(vote) }) : refuse('没有找到这次投票')
    },
    rateDetail({ vote_id }, { me }) {
      const vote = findById(votes, vote_id)
      if (!vote) return refuse('没有找到这次投票')
      const { vote_type, vote_num, options, voters } = vote
      // `is_vote` is 1 or 2, not 1 or 0. The options with their results are sent only here, since
      // `toPublicVote` leaves them out.
      return ok({ bili: { vote_type, vote_num, is_vote: voters.includes(me?.id ?? 0) ? 1 : 2 }, detail: options })
    },
    CommitVote: requireLogin(({ vote_id, vote_option }, { me }) => {
      const vote = findById(votes, vote_id)
      if (!vote) return refuse('没有找到这次投票')
      // Takes the community from the vote itself, so owners can't vote in a community where they
      // have no verified home.
      const home = findHomeOfVerifiedOwner(me, vote.area)
      if (!home) return refuse('您还不是本小区的认证业主，认证后才能投票', 2)
      if (vote.end_time < nowInSeconds()) return refuse('投票已结束')
      if (vote.voters.includes(me.id)) return refuse('你已经投过票了')
      // Accepts a single choice or a list. Filtering the vote's own options drops unknown choices
      // and counts repeated ones once: A, A and an unknown Z leave only A.
      const chosenOptions = vote.options.filter(({ choose }) => [vote_option].flat().includes(choose))
      if (!chosenOptions.length || chosenOptions.length > vote.vote_num) return refuse(`最多选择${vote.vote_num}项`)
      // Each chosen option gets one person and the full area of the home, even if several are
      // chosen. The area is rounded after each addition: 100 plus 89.6 becomes 190.
      for (const option of chosenOptions) {
        option.people++
        option.area = Math.round(option.area + home.house_area)
      }
      // Prevents a second vote and raises the public `count` by one, however many options were
      // chosen.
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
      const home = findHomeOfVerifiedOwner(me, small_area_id)
      return home ? ok(removePrivateHomeFields(home)) : refuse('未认证')
    }),
    water_owner: requireLogin(({ small_area_id, master }) => {
      const ownerName = String(master).trim()
      // The whole name must match. The reply may be an empty list, and its entries keep the `id`
      // that `OwnerApply` expects.
      const matchingHomes = filterByCommunity(homes, small_area_id).filter((home) => home.master === ownerName)
      return ok({ owner: matchingHomes.map(removePrivateHomeFields) })
    }),
    OwnerApply: requireLogin(({ small_area_id, id, approve_user_img, code }, { me }) => {
      // Searches only the given community, so a home's ID combined with another community's ID
      // finds nothing.
      const home = findById(filterByCommunity(homes, small_area_id), id)
      if (!home) return refuse('没有找到这套房产')
      if (!approve_user_img) return refuse('请上传头像照片')
      // Owners may verify their own home again, for example to replace the photo.
      if (home.user && home.user !== me.id) return refuse('这套房产已经有人认证了')
      // The code must match the phone number recorded for the home, not the number of the user's
      // account.
      if (!redeemSmsCode(home.phone, code)) return refuse('验证码不正确')
      // Storing the user's ID is what makes the user a verified owner for
      // `findHomeOfVerifiedOwner`.
      Object.assign(home, { user: me.id, approve_user_img: String(approve_user_img) })
      return ok(null, '认证成功')
    }),

    getDisworry({ small_area_id }) {
      const newestFirst = filterByCommunity(questions, small_area_id).toSorted(
        (first, second) => second.askedAt - first.askedAt,
      )
      return ok(
        newestFirst.map(({ problem, askedAt, reply }) => {
          // Calculated on each request, so a new question first shows an empty reply and gets this
          // text once the review time has passed. A stored reply takes precedence at any time.
          const defaultReply = isReviewFinished(askedAt) ? '收到，已经转给物业，今天下午上门看。' : ''
          return { problem, create_time: formatTime(askedAt), reply: reply ?? defaultReply }
        }),
      )
    },
    AddDisworry: requireLogin(({ small_area_id, problem }, { me }) => {
      const community = findById(communities, small_area_id)
      if (!community) return refuse('请先选择小区')
      if (!String(problem ?? '').trim()) return refuse('问题不能为空')
      // No reply is stored, so the question relies on the default one in `getDisworry`.
      questions.push({ area: community.id, user: me.id, problem: String(problem), askedAt: nowInSeconds() })
      return ok(null, '发布成功')
    }),

    getPrizeDetail({ small_area_id }) {
      if (!findById(communities, small_area_id)) return refuse('这个小区没有抽奖')
      // Removes only the sponsor's ID and keeps the order of the prizes.
      const publicPrizes = prizes.map(({ sponsorUserId: _sponsorUserId, ...prize }) => prize)
      return ok({ prizeSmallArea: publicPrizes, smallAreaOpen: createSamplePrizeDraw() })
    },
    getWinPrize: requireLogin(({ small_area_id }, { me }) => {
      const wonPrize = findWonPrize(me, small_area_id)
      return wonPrize ? ok(toPublicWonPrize(wonPrize)) : refuse('还没有抽奖')
    }),
    getPrize: requireLogin(({ small_area_id }, { me }) => {
      const home = findHomeOfVerifiedOwner(me, small_area_id)
      if (!home) return refuse('认证业主才能抽奖')
      // Must run before the draw below, because each draw adds a win and may pay out money.
      if (findWonPrize(me, home.area)) return refuse('您已经抽过奖了')

      const wonPrizeCount = filterByCommunity(wonPrizes, home.area).length
      // Prizes are handed out in turn, not at random. With four prizes, the first winner in a
      // community would get index 1, then 2, 3, 0 and 1 again.
      const prizeIndex = (wonPrizeCount + 1) % prizes.length
      const { type_name, amount } = prizes[prizeIndex]!
      // Cash prizes are credited immediately, without waiting for the sponsor. Rounding is needed
      // because 1.1 * 100 gives 110.00000000000001 in floating-point arithmetic.
      if (type_name === '红包') creditUserBalance(me.id, '抽奖红包', Math.round(amount * 100))
      const wonPrize = { id: nextId(), area: home.area, user: me.id, prizeIndex, isCollected: false }
      wonPrizes.push(wonPrize)
      return ok(toPublicWonPrize(wonPrize))
    }),
    prizeCode: requireLogin(({ small_area_id }, { me }) => {
      const wonPrize = findWonPrize(me, small_area_id)
      return wonPrize
        ? ok({ prize: toPublicWonPrize(wonPrize), smallAreaOpen: createSamplePrizeDraw() })
        : refuse('您还没有中奖')
    }),
    getCodeInfo: requireLogin(({ prize_id }) => {
      const wonPrize = findById(wonPrizes, prize_id)
      if (!wonPrize) return refuse('没有找到这个奖品')
      const winner = findPersonById(wonPrize.user)!
      // Looks up the winner's home in the community of the prize. Without one, both fields stay
      // undefined and the prize is still returned.
      const { master, floor } = findHomeOfVerifiedOwner(winner, wonPrize.area) ?? {}
      return ok({ prize: toPublicWonPrize(wonPrize), userApprove: { master, floor } })
    }),
    submitPrize: requireLogin(({ prize_id }, { me }) => {
      const wonPrize = findById(wonPrizes, prize_id)
      // An unknown win and a prize from another sponsor get the same refusal. The sponsor comes
      // from the prize list, not from the request.
      if (!wonPrize || prizes[wonPrize.prizeIndex]!.sponsorUserId !== me.id) return refuse('只有赞助商家能登记')
      if (wonPrize.isCollected) return refuse('奖品已经领走了')
      if (Number(createSamplePrizeDraw().win_time) < nowInSeconds()) return refuse('领奖时间已过')
      // Changes the stored win, so the winner's next `getWinPrize` shows the prize as collected
      // and another registration is refused.
      wonPrize.isCollected = true
      return ok({ status: 1 }, '登记成功')
    }),

    getUsers({ small_area_id, status, page }) {
      // An unknown community gives an empty list instead of a refusal. Known communities all share
      // the same member lists.
      if (!findById(communities, small_area_id)) return ok([])
      // Any status other than 1 selects the owners' committee.
      const group = Number(status) === 1 ? members.partyBranch : members.ownersCommittee
      return ok(
        getPageOf20Rows(group, page).map(({ name, job, picture, points, phone }) => ({
          name,
          job,
          head_img: picture,
          integral: points,
          mobile: phone,
        })),
      )
    },
    getpropertys({ small_area_id, page }) {
      if (!findById(communities, small_area_id)) return ok([])
      // Uses different field names from `getUsers` for the same kind of data: `img` instead of
      // `head_img`, `position` instead of `job`, and `phone` instead of `mobile`.
      return ok(
        getPageOf20Rows(members.propertyStaff, page).map(({ name, job, picture, phone }) => ({
          name,
          phone,
          img: picture,
          position: job,
        })),
      )
    },

    getArticle({ small_area_id, cate_id, page }) {
      // Filters before paginating, so articles under review leave no gaps in the pages.
      const approvedArticles = getCommunityArticles(small_area_id, cate_id).filter(
        (article) => getArticleReviewStatus(article) === reviewStatus.approved,
      )
      return ok(getPageOf20Rows(approvedArticles, page).map(removePrivateArticleFields))
    },
    getArticleDetails({ id }) {
      const article = findById(articles, id)
      // Applies to authors too: they see their unapproved articles only through
      // `myActivityDetail`.
      const isApproved = article && getArticleReviewStatus(article) === reviewStatus.approved
      return isApproved ? ok(removePrivateArticleFields(article)) : refuse('没有找到这篇文章')
    },
    myActivityDetail: requireLogin(({ small_area_id, cate_id, page }, { me }) => {
      const userArticles = getCommunityArticles(small_area_id, cate_id).filter((article) =>
        isArticleAuthor(article, me),
      )
      // The status has to be calculated from the full article, because
      // `removePrivateArticleFields` removes the fields that it depends on.
      return ok(
        getPageOf20Rows(userArticles, page).map((article) => ({
          ...removePrivateArticleFields(article),
          status: getArticleReviewStatus(article),
        })),
      )
    }),
    subActivityDetail: requireLogin(({ small_area_id, cate_id, detail = {} }, { me }) => {
      const community = findById(communities, small_area_id)
      if (!community) return refuse('请先选择小区')
      const categoryId = Number(cate_id)
      const submittedFields = parseSubmittedArticle(detail, categoryId)
      const { goodDeeds, interestGroups, parentingTips } = articleCategories
      // Residents can only submit to these three categories; articles in other categories can't be
      // added here.
      const isResidentCategory = [goodDeeds, interestGroups, parentingTips].includes(categoryId)
      if (!submittedFields || !isResidentCategory) return refuse('请填写完整')

      const existingArticle = findById(articles, detail.id)
      const canEdit = existingArticle && isArticleAuthor(existingArticle, me)
      // A given ID must belong to the user's own article. Without this check, an unknown ID would
      // create a new article.
      if (detail.id && !canEdit) return refuse('没有找到这条发布')
      // Articles that are under review or rejected can still be changed.
      if (existingArticle && getArticleReviewStatus(existingArticle) === reviewStatus.approved) {
        return refuse('审核通过的不能再修改')
      }

      // An edited article keeps its ID, community, category and creation time; only the submitted
      // fields are replaced.
      const article = existingArticle ?? {
        id: nextId(),
        area: community.id,
        categoryId,
        user: me.id,
        create_time: formatTime(nowInSeconds()),
      }
      // Restarts the review: a rejected article is under review again, and the waiting time is
      // counted from now.
      Object.assign(article, submittedFields, { submittedAt: nowInSeconds(), isRejected: false })
      // An existing article was changed in place, so pushing it again would list it twice.
      if (!existingArticle) articles.push(article as Article)
      return ok(null, '提交成功，等待审核')
    }),
    delArticle: requireLogin(({ id }, { me }) => {
      const article = findById(articles, id)
      if (!article || !isArticleAuthor(article, me)) return refuse('没有找到这条发布')
      // `article` comes from this array, so `indexOf` can't return -1, which would make `splice`
      // remove the last article.
      articles.splice(articles.indexOf(article), 1)
      return ok(null, '删除成功')
    }),

    // `answers` is keyed by user ID, so an entry for the user means that the survey is done. The
    // questions are left out of the list.
    getSurvey: ({ small_area_id, page }, { me }) =>
      ok(
        getPageOf20Rows(filterByCommunity(surveys, small_area_id), page).map(
          ({ questions: _questions, answers, ...survey }) => ({ ...survey, is_survey: answers[me?.id ?? 0] ? 1 : 2 }),
        ),
      ),
    getSurveyDetail({ id }, { me }) {
      const surveyWithAnswers = findById(surveys, id)
      if (!surveyWithAnswers) return refuse('没有找到这份测评')
      const { questions: surveyQuestions, answers, ...survey } = surveyWithAnswers
      const userAnswers = answers[me?.id ?? 0]
      // `result` is null until the user has answered the survey. After that it is always a list: a
      // single answer 'A' becomes ['A'], and a question without an answer gives an empty list. The
      // options are sent as JSON text.
      return ok({
        survey: { ...survey, is_survey: userAnswers ? 1 : 2 },
        question: surveyQuestions.map(({ options, ...question }) => ({
          ...question,
          content: JSON.stringify(options),
          result: userAnswers ? [userAnswers[question.id] ?? []].flat() : null,
        })),
      })
    },
    addSurery: requireLogin(({ id, content: userAnswers }, { me }) => {
      const survey = findById(surveys, id)
      if (!survey) return refuse('没有找到这份测评')
      if (survey.answers[me.id]) return refuse('你已经做过这个测评了')
      if (survey.end_time < nowInSeconds()) return refuse('测评已截止')
      // Answers are looked up by question ID and must be non-empty text or a non-empty list. A
      // plain number has no `length`, so it counts as missing.
      const hasMissingAnswer = survey.questions.some((question) => !userAnswers?.[question.id]?.length)
      if (hasMissingAnswer) return refuse('请答完所有问题')
      // The stored object also marks the survey as done, so answers can't be changed later.
      survey.answers[me.id] = userAnswers
      return ok(null, '提交成功')
    }),
  },
  merchant: {
    epidemicGoods({ page, keywords }) {
      const keyword = String(keywords ?? '').trim()
      const supplies = getAvailableProducts().filter(
        (product) => product.classify_one === 1 && product.good_name.includes(keyword),
      )
      // `name` contains the product's introduction, while the actual name is in `good_name`.
      // Prices become text with two decimals: 12.5 is sent as '12.50'.
      return ok(
        paginate(supplies, page, 15).map(({ id, good_img, good_name, good_introduce, good_price }) => ({
          id,
          good_img,
          good_name,
          name: good_introduce,
          good_price: good_price.toFixed(2),
        })),
      )
    },
    getVaccinationMerchant({ page, keywords }) {
      const keyword = String(keywords ?? '').trim()
      // Leaves out shops that have `onlyIn` set or that have no owner.
      const supplyPoints = shops.filter((shop) => shop.classify_one === 1 && !shop.onlyIn && shop.user_id)
      // Shops without a name never match, not even when the keyword is empty.
      const matchingPoints = supplyPoints.filter(({ merchant_name }) => merchant_name?.includes(keyword))
      return ok(
        paginate(matchingPoints, page).map((shop) => ({
          id: shop.id,
          img: shop.merchant_img,
          merchant_name: shop.merchant_name,
          merchant_phone: shop.merchant_phone,
          merchant_address: shop.merchant_address,
          // Omit one shop's customer phone number to test that the app falls back to the merchant's number.
          customer_phone: shop.id === 11 ? '' : shop.customer_phone,
          latitude: String(shop.lat),
          longitude: String(shop.lng),
        })),
      )
    },
  },
}
