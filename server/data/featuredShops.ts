/*
 * Lists shops as literal records, each with a description, a banner picture and sometimes a video.
 * The interface checks every record, and the array's order is written by hand rather than sorted
 * by ID. The import without names is there for its side effects, so keep it although nothing
 * refers to it.
 */
import '../pictures/sampleVideos.ts'
import { getHomeBannerPath } from '../pictures/paths.ts'

/**
 * Links a shop to its presentation by ID alone. The shop's name and other details aren't copied
 * here.
 */
interface StoredFeaturedShop {
  shopId: number
  /**
   * Written separately from the banner's texts, so a new wording may need a change in both places.
   */
  describe: string
  img: string
  /**
   * Left out for shops that have just a picture, so expect undefined here, not an empty string.
   */
  video?: string
}

/** Sample shops that the app features on the page 探店, with a picture or a short video. */
export const featuredShops: StoredFeaturedShop[] = [
  {
    shopId: 21,
    describe: '半夜两点磨豆，六点开锅',
    img: getHomeBannerPath('头一锅豆腐', '半夜两点磨豆，六点开锅', 'butter.beans', 'sand'),
  },
  {
    shopId: 26,
    describe: '一碗面，三代人，五点半开门',
    img: getHomeBannerPath('早起牛肉面', '骨头汤从头天夜里熬起', 'steaming-bowl.chopsticks', 'amber'),
    video: 'film/noodles.mp4',
  },
  {
    shopId: 11,
    describe: '看着米从稻谷里出来',
    img: getHomeBannerPath('现碾的新米', '看着米从稻谷里出来', 'cooked-rice.sheaf-of-rice', 'red'),
  },
  {
    shopId: 16,
    describe: '南坡上四十箱蜂',
    img: getHomeBannerPath('跟老何摇蜜', '南坡上四十箱蜂', 'honey-pot.honeybee', 'amber'),
  },
  {
    shopId: 25,
    describe: '一口铁锅炒了二十年',
    img: getHomeBannerPath('桃花小炒', '一口铁锅炒了二十年', 'shallow-pan-of-food.fire', 'red'),
  },
  {
    shopId: 17,
    describe: '早上还在树上',
    img: getHomeBannerPath('早上在树上', '中午已经在店里', 'red-apple.grapes', 'pink'),
  },
  {
    shopId: 22,
    describe: '露水没干就下地',
    img: getHomeBannerPath('露水里的菜', '南坡菜园的一个早晨', 'leafy-green.tomato', 'green'),
  },
  {
    shopId: 24,
    describe: '水库起网，河边开张',
    img: getHomeBannerPath('跟船去起网', '河边鱼档的鱼从哪来', 'fish.fishing-pole', 'blue'),
  },
  {
    shopId: 12,
    describe: '一扇门要刨二十遍',
    img: getHomeBannerPath('一扇木门', '许木匠的手艺', 'door.carpentry-saw', 'sand'),
  },
  {
    shopId: 14,
    describe: '热气腾腾的早晨',
    img: getHomeBannerPath('热乎的早点', '豆浆油条刚出锅', 'croissant.glass-of-milk', 'amber'),
  },
  {
    shopId: 29,
    describe: '阿姨怎么把油烟机擦亮',
    img: getHomeBannerPath('这样擦油烟', '放心家政的阿姨教你', 'broom.bucket', 'teal'),
  },
  {
    shopId: 37,
    describe: '全家福怎么拍才不闭眼',
    img: getHomeBannerPath('拍张全家福', '青苗照相馆', 'camera.framed-picture', 'violet'),
  },
]
