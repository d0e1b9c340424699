import { ref } from 'vue'
import { saveMerchant } from '@/actions/profile'
import { takeOrChoosePicture } from '@/components/content/takeOrChoosePicture'

/** Lets merchants change the picture of their shop. While a new picture is being saved, `newPicture` contains it. */
export function useShopPicture() {
  const newPicture = ref<string>()

  async function changePicture() {
    const picture = await takeOrChoosePicture('店铺形象图')
    newPicture.value = picture
    if (picture) {
      await saveMerchant(() => ({ merchant_img: picture }), { successMessage: '保存成功', errorMessage: '保存失败' })
    }
    newPicture.value = undefined
  }
  return { newPicture, changePicture }
}
