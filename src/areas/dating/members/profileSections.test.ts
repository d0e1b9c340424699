/*
 * Checks which message, if any, each profile section gives for incomplete and complete profiles.
 */
import { expect, test } from 'vitest'
import { profileSections } from './profileSections'

/**
 * The first four required fields, filled in, so that a case can get past them to the height. A
 * height of 0 counts as missing.
 */
const basics = {
  love_age: 1995,
  love_address: '重庆市 重庆市 青禾县',
  love_phone: '13800000006',
  love_occupation: '裁缝',
}

test.each([
  ['基础信息', {}, '请填写正确的年龄'],
  ['基础信息', { ...basics, love_height: 0, love_study: '本科' }, '请填写身高'],
  ['基础信息', { ...basics, love_height: 170, love_study: '本科' }, undefined],
  ['实名认证', { love_ids: '/a|/b' }, '请填写姓名'],
  ['实名认证', { love_name: '乔一', love_ids: '/a' }, '请确认身份证照片'],
  // The user has only photographed the back of the ID card.
  ['实名认证', { love_name: '乔一', love_ids: '|/b' }, '请确认身份证照片'],
  ['实名认证', { love_name: '乔一', love_ids: '/a|/b' }, undefined],
  ['生活照', { love_img: '/a|/b' }, '最少3张照片'],
  ['生活照', { love_img: '/a|/b|/c' }, undefined],
])('finds what is missing in section %s of the profile %o', (sectionName, profile, error) => {
  // Looked up by name, so the order of the sections doesn't matter here.
  const section = profileSections.find(({ name }) => name === sectionName)!
  expect(section.findError!(profile)).toBe(error)
})
