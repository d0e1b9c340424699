import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import ClosableTag from './ClosableTag.vue'

test('two quick taps take out one thing, though its neighbour moves up in between', async () => {
  const chips = ref(['a', 'b', 'c'])
  const tags = mount({
    components: { ClosableTag },
    setup: () => ({ chips }),
    template: `<ClosableTag v-for="(chip, index) in chips" :key="chip" @close="chips.splice(index, 1)">{{ chip }}</ClosableTag>`,
  })
  for (let taps = 0; taps < 2; taps++) {
    await tags.get('button').trigger('click')
    await nextTick()
  }
  expect(tags.text()).toBe('bc')
})
