import { InstitutionType } from './institutionType'

/** Instructions for visitors of test sites and vaccination sites, grouped by heading. */
export const visitorInstructions: Record<string, Record<string, string[]>> = {
  [InstitutionType.testing]: {
    检测流程: [
      '咽拭子：头后仰，张大嘴发“啊”音，工作人员用棉签擦拭两侧咽扁桃体和咽后壁，可能略感恶心，数秒即可完成。',
      '鼻拭子：头后仰，棉签沿鼻道轻轻伸入，停留片刻再转动取出，可能有些酸胀，想打喷嚏。',
    ],
    注意事项: [
      '请带上身份证或护照。',
      '采样后 12 到 48 小时出报告，报告 7 天内有效。',
      '采咽拭子前 30 分钟内请勿进食，已进食的请先漱口；有相关病史请告知工作人员。',
      '请尽量减少陪同人员。',
      '排队时和他人保持 1 米以上的距离。',
    ],
  },
  [InstitutionType.vaccination]: {
    接种流程: [
      '接种前：带上身份证，了解疫苗的相关知识。',
      '接种时：配合医生询问，如实说明健康状况。',
      '接种后：在现场留观 30 分钟，无不适后再离开。',
    ],
    注意事项: [
      '常见反应有接种部位红肿、疼痛，也可能发热、乏力，一般两三天可自行缓解。',
      '异常反应大多在接种后 30 分钟内出现，所以要留观 30 分钟。',
    ],
  },
}
