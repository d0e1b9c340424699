/** Who can ask for research: the sorts of business along the way from the calf to the plate. */
export const businesses = [
  ...['肉牛育种', '冻精和胚胎', '母牛繁育', '架子牛育肥', '规模养殖', '牧草种植', '饲料和添加剂'],
  ...['兽药和疫苗', '养殖设备', '牛舍建设', '粪污处理', '活牛交易', '活畜运输', '屠宰加工'],
  ...['分割包装', '冷链仓储', '牛肉深加工', '皮革和副产品', '牛肉批发零售', '牛肉餐饮', '检测和溯源服务'],
]
