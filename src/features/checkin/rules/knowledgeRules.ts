/*
 * Holds the text of the 学识值 rules as plain data: a title, a date and a flat run of nodes made by
 * the three Rule helpers. Nothing is computed or fetched here.
 */
import { RuleBullet, RuleHeading, RuleParagraph } from "../../../ui/RuleNodeView";
import type { RuleDocument } from "../../../ui/RuleDocumentPage";

/**
 * The order of the nodes is the order of reading, and no node contains another. A section is just
 * a heading followed by its paragraphs or bullets, so a bullet moved past a heading changes its
 * section. The 2 marks a heading below the main ones.
 */
export const knowledgeRules: RuleDocument = {
  title: "学识值规则",
  effectiveDate: "2025年12月1日",
  isDraft: true,
  nodes: [
    RuleHeading("学识值与积分说明"),
    RuleParagraph(
      "澜朵为您提供“学识值”与“积分”两类权益资源。两者用途不同，可通过参与活动、兑换或购买等方式获得，用于体验 APP 内的相应功能。",
    ),
    RuleHeading("一、学识值"),
    RuleHeading("什么是学识值？", 2),
    RuleParagraph(
      "学识值用于衡量用户在澜朵的成长与社区参与程度，可通过参与 APP 内活动、探索历史知识及社区互动获得。",
    ),
    RuleHeading("如何获取学识值？", 2),
    RuleBullet("每日签到获得"),
    RuleBullet("完成 APP 内指定任务获得"),
    RuleBullet("参与官方运营活动获得"),
    RuleBullet("其他指定活动奖励获得"),
    RuleHeading("学识值如何使用？", 2),
    RuleBullet("兑换积分"),
    RuleBullet("参与学识值专属兑换活动"),
    RuleBullet("获取 APP 内其他成长权益"),
    RuleHeading("如何查看学识值余额及使用明细", 2),
    RuleParagraph(
      "点击首页左上角的【签到】，进入“签到中心”，即可查看学识值余额；点击右上角“明细”可查看使用记录。",
    ),
    RuleHeading("学识值购买说明", 2),
    RuleParagraph("目前学识值主要通过 APP 内活动及任务获取，暂不支持直接购买。"),
    RuleHeading("温馨提示"),
    RuleParagraph("学识值与积分属于 APP 内不同类型权益，两者不可直接混用。"),
    RuleParagraph("学识值主要用于用户成长与活动参与；积分主要用于 AI 功能体验及服务兑换。"),
    RuleParagraph("积分购买后不可转赠、不可提现，不支持兑换现金。"),
    RuleParagraph(
      "APP 有权根据运营需要调整获取方式、兑换比例及使用规则，具体以 APP 内最新展示为准。",
    ),
  ],
};
