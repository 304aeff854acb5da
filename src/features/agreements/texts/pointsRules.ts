/*
 * Builds the rules on points as a constant list of rule nodes, laid out as numbered questions with
 * their answers below. The list is made once on import, with the support address filled in then.
 */
import { environment } from "../../../api/environment";
import { RuleBullet, RuleHeading, type RuleNode, RuleParagraph } from "../../../ui/RuleNodeView";

/**
 * Subscription points are described as a future possibility in three places: the kinds of points,
 * the order of use and the last question. If memberships ever include points, all three have to
 * change together.
 */
export const pointsRules: readonly RuleNode[] = [
  RuleHeading("澜朵积分规则"),

  RuleHeading("1、积分是什么？"),
  RuleParagraph(
    "积分是澜朵内的虚拟服务额度，用于图片生成、视频生成等 AI 功能。每次需要多少积分，提交之前会显示。",
  ),
  RuleHeading("2、积分有哪些种类，怎样获得，有效期多久？"),
  RuleBullet("充值积分：在充值中心购买。长期有效，数量以充值页面为准。"),
  RuleBullet("赠送积分：用学识值兑换，或在活动中获得。有效期和数量以兑换和活动页面为准。"),
  RuleBullet("订阅积分：目前的会员不附赠积分。今后如有附赠，会在会员页面写明数量和有效期。"),

  RuleHeading("3、积分消耗顺序？"),
  RuleParagraph(
    "所有积分合并为一个余额使用。目前的积分没有到期日；今后如有会到期的积分，将先使用最早到期的。",
  ),

  RuleHeading("4、积分和VIP的关系？"),
  RuleParagraph(
    "每月额度内生成图片和视频，不消耗积分，会员的额度更多，次数见会员中心。除此之外，积分和会员是两种独立的服务：积分不能兑换会员，不能转赠他人，也不能提现。",
  ),

  RuleHeading("5、积分充值"),
  RuleParagraph(
    "积分充值属于付费服务，到账后一般不支持退款。重复扣款或没有到账时，请联系我们，核实后会退款或补发。",
  ),

  RuleHeading("6、充值渠道选择"),
  RuleParagraph(
    "请在澜朵的充值中心充值，可用的支付方式以页面显示为准。通过其他渠道获得的积分，我们无法保证其有效。",
  ),

  RuleHeading("7、联系我们"),
  RuleParagraph(`请登录后在“我的”页面点击“客服与反馈”，或发送邮件至 ${environment.supportEmail}。`),

  RuleHeading("8、其他积分问题"),
  RuleHeading("在哪里查看积分余额和明细？", 2),
  RuleParagraph("打开充值中心可以看到余额，点击“积分明细”可以看到每一次获得和消耗。"),
  RuleHeading("会员到期后，积分还在吗？", 2),
  RuleParagraph("还在。会员到期不影响积分余额。"),
  RuleHeading("订阅积分的有效期怎样计算？", 2),
  RuleParagraph("今后如有附赠的订阅积分，有效期为发放之日起三十天。其他积分不受影响。"),
];
