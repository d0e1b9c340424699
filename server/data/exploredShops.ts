/*
 * Lists shops with a short description, a banner picture and, for one of them, a video. A small
 * factory turns positional arguments into records of the same shape, and the array keeps them in a
 * handwritten order that doesn't follow the shop IDs. The import without names runs that module
 * only for its side effects, so it isn't unused.
 */
import '../pictures/sampleVideos.ts'
import { getHomeBannerPath } from '../pictures/paths.ts'

/**
 * Without a `videoPath`, `video` becomes an empty string, so the field is present in every record.
 * Only shop 26 passes a path. The description is separate from the texts in the banner: they match
 * for shop 25, but differ for shop 17.
 */
const createSampleExploredShop = (shopId: number, description: string, coverPath: string, videoPath = '') => ({
  shopId,
  describe: description,
  img: coverPath,
  video: videoPath,
})

/** Sample shops that introduce themselves with a picture or a short video. */
export const exploredShops = [
  createSampleExploredShop(
    21,
    '半夜两点磨豆，六点开锅',
    getHomeBannerPath('头一锅豆腐', '半夜两点磨豆，六点开锅', 'butter.beans', 'sand'),
  ),
  createSampleExploredShop(
    26,
    '一碗面，三代人，五点半开门',
    getHomeBannerPath('早起牛肉面', '骨头汤从头天夜里熬起', 'steaming-bowl.chopsticks', 'amber'),
    'film/noodles.mp4',
  ),
  createSampleExploredShop(
    11,
    '看着米从稻谷里出来',
    getHomeBannerPath('现碾的新米', '看着米从稻谷里出来', 'cooked-rice.sheaf-of-rice', 'red'),
  ),
  createSampleExploredShop(
    16,
    '南坡上四十箱蜂',
    getHomeBannerPath('跟老何摇蜜', '南坡上四十箱蜂', 'honey-pot.honeybee', 'amber'),
  ),
  createSampleExploredShop(
    25,
    '一口铁锅炒了二十年',
    getHomeBannerPath('桃花小炒', '一口铁锅炒了二十年', 'shallow-pan-of-food.fire', 'red'),
  ),
  createSampleExploredShop(
    17,
    '早上还在树上',
    getHomeBannerPath('早上在树上', '中午已经在店里', 'red-apple.grapes', 'pink'),
  ),
  createSampleExploredShop(
    22,
    '露水没干就下地',
    getHomeBannerPath('露水里的菜', '南坡菜园的一个早晨', 'leafy-green.tomato', 'green'),
  ),
  createSampleExploredShop(
    24,
    '水库起网，河边开张',
    getHomeBannerPath('跟船去起网', '河边鱼档的鱼从哪来', 'fish.fishing-pole', 'blue'),
  ),
  createSampleExploredShop(
    12,
    '一扇门要刨二十遍',
    getHomeBannerPath('一扇木门', '许木匠的手艺', 'door.carpentry-saw', 'sand'),
  ),
  createSampleExploredShop(
    14,
    '热气腾腾的早晨',
    getHomeBannerPath('热乎的早点', '豆浆油条刚出锅', 'croissant.glass-of-milk', 'amber'),
  ),
  createSampleExploredShop(
    29,
    '阿姨怎么把油烟机擦亮',
    getHomeBannerPath('这样擦油烟', '放心家政的阿姨教你', 'broom.bucket', 'teal'),
  ),
  createSampleExploredShop(
    37,
    '全家福怎么拍才不闭眼',
    getHomeBannerPath('拍张全家福', '青苗照相馆', 'camera.framed-picture', 'violet'),
  ),
]
