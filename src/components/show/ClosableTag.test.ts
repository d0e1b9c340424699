import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { isCoolingDown } from '../form/tapCooldown'
import ClosableTag from './ClosableTag.vue'

test('removes only one tag after two quick taps, although the next tag moves up in between', async () => {
  // An earlier test file in the same process may have started a cooldown.
  isCoolingDown.value = false
  const names = ref(['a', 'b', 'c'])
  const tags = mount({
    components: { ClosableTag },
    setup: () => ({ names }),
    template: `<ClosableTag v-for="(name, index) in names" :key="name" @close="names.splice(index, 1)">{{ name }}</ClosableTag>`,
  })
  for (let tap = 0; tap < 2; tap++) {
    await tags.get('button').trigger('click')
    await nextTick()
  }
  expect(tags.text()).toBe('bc')
})
