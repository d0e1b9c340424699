/*
 * Checks that the second tap of a double tap on a swipe action doesn't open the row that is then
 * under the finger.
 */
import { flushPromises, mount } from '@vue/test-utils'
import Vant from 'vant'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { isCoolingDown } from '../form/tapCooldown'
import SwipeRow from './SwipeRow.vue'

// The cooldown is shared by the whole module, so one case would otherwise start with the taps of
// the previous one ignored.
beforeEach(() => void (isCoolingDown.value = false))

test.each([
  ['删除', 'removes the row, so that the next row moves up'],
  ['取消', 'only closes the row'],
])('opens no row after a double tap on %s, which %s', async (buttonText) => {
  const openRow = vi.fn()
  const names = ref(['周德海', '赵大勇'])
  const removeFirstName = () => void names.value.shift()
  const list = mount(
    {
      components: { SwipeRow },
      setup: () => ({ names, openRow, actions: [{ text: '取消' }, { text: '删除', onClick: removeFirstName }] }),
      template: `<SwipeRow v-for="name in names" :key="name" :actions="actions" @click="openRow(name)">{{ name }}</SwipeRow>`,
    },
    { global: { plugins: [Vant] } },
  )
  await list.get('.lm-row').trigger('contextmenu')
  const button = list.findAll('button').find((element) => element.text() === buttonText)!
  await button.trigger('click')
  await flushPromises()
  // After 删除 this finds 赵大勇, who has moved up; after 取消 it is still 周德海.
  await list.get('.lm-row').trigger('click')
  expect(names.value).toHaveLength(buttonText === '删除' ? 1 : 2)
  expect(openRow).not.toHaveBeenCalled()
})
