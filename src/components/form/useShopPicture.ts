import { ref } from 'vue'
import { saveMerchant } from '@/actions/profile'
import { askForPicture } from '@/components/content/askForPicture'

/** Changing the picture of the user's own shop. `chosen` stands there until it is saved or refused. */
export function useShopPicture() {
  const chosen = ref<string>()
  async function change() {
    chosen.value = await askForPicture('店铺形象图')
    const merchant_img = chosen.value
    if (merchant_img)
      await saveMerchant(() => ({ merchant_img }), { successMessage: '保存成功', errorMessage: '保存失败' })
    chosen.value = undefined
  }
  return { chosen, change }
}
