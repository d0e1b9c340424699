/*
 * Checks that the tabs of both forums select matching posts from the server's sample data, and
 * that `factsOf` builds the expected line of text below a post.
 */
import { expect, test } from 'vitest'
import { cityPosts, villagePosts } from '../../../../server/data/forums'
import { cityForum, villageForum } from './forums'
import { factsOf } from './posts'

test.each([
  ['the city', '最新资讯', cityForum, cityPosts],
  ['the city', '本地论坛', cityForum, cityPosts],
  ['the villages', '最新资讯', villageForum, villagePosts],
  ['the villages', 'Ilvaro论坛', villageForum, villagePosts],
])('in %s %s holds what belongs there', (_place, tab, forum, posts) => {
  const kind = forum.kinds.find(([, text]) => text === tab)?.[0]
  const shown = posts.filter((post) => post.kind === kind)
  // `every` is true for an empty list, so without this check a tab with no posts would pass.
  expect(shown.length).toBeGreaterThan(0)
  // The operator writes the news, people the rest.
  expect(shown.every(({ uid }) => (tab === '最新资讯' ? !uid : uid))).toBe(true)
})

/**
 * 45 minutes ago in Unix seconds, which the rows below expect as 半小时前.
 */
const add_time = Date.now() / 1000 - 45 * 60
// An empty `user_nickname` gives way to `wx_name`. The row with a single picture expects 人阅读 and
// no name.
test.each([
  [{ views: 3, add_time, user_nickname: '', wx_name: '老周' }, '老周 3阅读 半小时前'],
  [{ views: 3, create_time: '2026-12-20 08:00', mobile: 13800000006 }, '13800000006 3阅读 2026-12-20 08:00'],
  [{ add_time }, 'Lumaro 0阅读 半小时前'],
  [{ views: 3, add_time, img: '/a.png', user: {} }, '3人阅读 半小时前'],
  [{ views: 3, add_time, img: '/a.png,/b.png', user: { mobile: '1380' } }, '1380 3阅读 半小时前'],
])('below %j stands %s', (post, words) => expect(factsOf(post)).toBe(words))
