/** The mall's zones (专区) in display order. Each zone lists the products with its tag. */
export const mallZones = [
  { tag: '推荐', title: '好物专区' },
  { tag: '本地特产', title: '本地特色产品专区' },
  { tag: '单品券', title: '单品券专区' },
  { tag: '积分', title: '积分兑换专区' },
]

export function getMallZoneTitle(tag = '') {
  const zone = mallZones.find((mallZone) => mallZone.tag === tag)
  return zone?.title ?? `${tag}专区`
}
