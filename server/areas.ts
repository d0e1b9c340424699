import type { Area } from './area.ts'
import { account } from './areas/account.ts'
import { mall } from './areas/mall.ts'
import { noticeArea } from './areas/notices.ts'
import { shopArea } from './areas/shops.ts'
import { start } from './areas/start.ts'

/** Every area's endpoints. A new area gets its line here. */
export const areas: Area[] = [start, account, noticeArea, shopArea, mall]
