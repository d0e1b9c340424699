/** The mall's zones in their order, by the tag under which the server keeps their goods. */
export const zones = [
  { tag: '推荐', title: '好物专区' },
  { tag: '本地特产', title: '本地特色产品专区' },
  { tag: '单品券', title: '单品券专区' },
  { tag: '积分', title: '积分兑换专区' },
]

export const zoneTitle = (tag = '') => zones.find((zone) => zone.tag === tag)?.title ?? `${tag}专区`
