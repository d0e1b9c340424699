import type { Numeric } from '@/common/numeric'
import type { MemberPrize, MerchantLottery } from './lottery'
import type { CardDesign, MerchantMember, MerchantMemberCard } from './members'

declare module '@/api/replies' {
  interface Replies {
    /** 1: the user is already a member, 3: the shop has no membership. With any other value, the user can register. */
    'merchant_member.checkMember': Numeric | null
    'merchant_member.getPhone': { mobile?: string } | null
    'merchant_member.getMerchantCard': CardDesign | null
    'merchant_member.applyMember': null
    'merchant_member.getMyCardList': MerchantMemberCard[] | null
    'merchant_member.getMyCard': MerchantMemberCard | null
    'merchant_member.getLotteryInfo': { integral?: Numeric; lottery?: MerchantLottery | null } | null
    'merchant_member.LotteryDraw': { ids?: Numeric } | null
    'merchant_member.getMyPrize': MemberPrize[] | null
    'merchant_member.getMemberList': {
      /** Total number of members. */
      member_num?: Numeric
      merchant_message_id?: Numeric
      member?: MerchantMember[] | null
      /** Members whose birthday is coming up. */
      birthday?: MerchantMember[] | null
    } | null
    'merchant_member.getMemberDetail': {
      image?: string
      member_name?: string
      member_remarks?: string
      /** How the customer became a member, as display text. */
      form?: string
      /** Amount spent at the shop this month, in yuan. */
      moneyMonth?: Numeric
      /** Total amount spent at the shop, in yuan. */
      moneyAll?: Numeric
    } | null
    'merchant_member.upMemberName': null
    'merchant_member.memberGoodsList': { id?: Numeric; coupon_title?: string }[] | null
    'merchant_member.sendMemberBirthday': null
    'merchant_member.sendMemberMsg': null
    'merchant_member.sendMemberOne': null
    /** `list` contains the prizes that members have won. If `status` is 1, members can draw. */
    'merchant_member.lotteryList': { status?: Numeric; list?: MemberPrize[] | null } | null
    /** New status of the lottery. 1: members can draw. */
    'merchant_member.changeStatus': Numeric | null
    'merchant_member.doLotteryStatus': null
  }

  interface RequestParams {
    'merchant_member.checkMember': { merchant_message_id: Numeric }
    'merchant_member.getMerchantCard': { merchantId: Numeric }
    'merchant_member.applyMember': {
      memberName: string
      memberPhone: string
      memberBirthday: string
      merchantId: Numeric
      staffUserId: Numeric
    }
    'merchant_member.getMyCardList': { page: Numeric }
    'merchant_member.getMyCard': { card_id: Numeric }
    'merchant_member.getLotteryInfo': { merchant_message_id: Numeric }
    'merchant_member.LotteryDraw': { merchant_message_id: Numeric }
    'merchant_member.getMyPrize': { page: Numeric; merchant_message_id: Numeric }
    'merchant_member.getMemberList': { page: Numeric }
    'merchant_member.getMemberDetail': { member_id: Numeric }
    'merchant_member.upMemberName': { member_id: Numeric; member_remarks: string }
    'merchant_member.sendMemberBirthday': {
      member_id: Numeric
      content: string
      is_shop: Numeric
      shopTicketId: Numeric
    }
    'merchant_member.sendMemberMsg': { content: string; is_shop: Numeric; shopTicketId: Numeric; title: string }
    'merchant_member.sendMemberOne': {
      member_id: Numeric
      title: string
      content: string
      is_shop: Numeric
      shopTicketId: Numeric
    }
    'merchant_member.lotteryList': { page: Numeric; merchant_message_id: Numeric }
    'merchant_member.doLotteryStatus': { id: Numeric }
  }
}
