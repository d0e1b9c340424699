/*
 * Checks that each forum's tabs pick out the right posts from the server's data, and that a byline
 * is built from whichever author, view and time fields a post has.
 */
import { expect, test } from 'vitest'
import { cityPosts, villagePosts } from '../../../../server/data/forums'
import { cityForum, villageForum } from './forums'
import { formatPostByline } from './posts'

const newsTab = '最新资讯'
test.each([
  ['city', newsTab, cityForum, cityPosts],
  ['city', '本地论坛', cityForum, cityPosts],
  ['village', newsTab, villageForum, villagePosts],
  ['village', 'Ilvaro论坛', villageForum, villagePosts],
])("the %s forum separates the operator's news from users' posts: %s", (_forumName, tab, forum, posts) => {
  const postType = forum.tabs.find(([, label]) => label === tab)?.[0]
  const shownPosts = posts.filter(({ kind }) => kind === postType)
  // `every` returns true for an empty list, so without this check a tab with no posts would pass.
  expect(shownPosts.length).toBeGreaterThan(0)
  const isInRightTab = shownPosts.every(({ uid }) => (tab === newsTab ? !uid : uid))
  expect(isInRightTab).toBe(true)
})

/**
 * Unix time in seconds, 45 minutes before the tests run, which the rows below expect to read as
 * 半小时前.
 */
const add_time = Date.now() / 1000 - 45 * 60
test.each([
  [{ views: 3, add_time, user_nickname: '', wx_name: '老周' }, '老周 3阅读 半小时前'],
  [{ views: 3, create_time: '2026-12-20 08:00', mobile: 13800000006 }, '138****0006 3阅读 2026-12-20 08:00'],
  [{ add_time }, 'Lumaro 0阅读 半小时前'],
  [{ views: 3, add_time, img: '/a.png', user: {} }, '3人阅读 半小时前'],
  [{ views: 3, add_time, img: '/a.png,/b.png', user: { mobile: '13800000006' } }, '138****0006 3阅读 半小时前'],
])('describes the post %j as "%s"', (post, info) => expect(formatPostByline(post)).toBe(info))
