import { ref } from 'vue'
import { saveMerchant } from '@/actions/ownRecord'
import { choosePicture } from '@/components/content/choosePicture'

/** Changing the picture of the user's own shop. `chosen` stands there until it is saved or refused. */
export function useShopPicture() {
  const chosen = ref<string>()
  async function change() {
    chosen.value = await choosePicture('店铺形象图')
    const merchant_img = chosen.value
    if (merchant_img) await saveMerchant(() => ({ merchant_img }), { done: '保存成功', refused: '保存失败' })
    chosen.value = undefined
  }
  return { chosen, change }
}
