/*
 * Shows text components and formatters with inputs picked for their edges: short and long chat
 * bubbles, rules with two heading levels, awkward user names, and counts and times of different
 * sizes.
 */
import assistantPicture from "../../ui/assets/ai-avatar.svg";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ChatBubble } from "../../ui/ChatBubble";
import { formatDateTime } from "../../ui/format/formatDateTime";
import { formatFollowFeedTime } from "../../ui/format/formatFollowFeedTime";
import { formatCount } from "../../ui/format/formatCount";
import { RuleBullet, RuleHeading, RuleNodeView, RuleParagraph } from "../../ui/RuleNodeView";
import { UsernameText } from "../../ui/UsernameText";
import type { GalleryGroup } from "./GalleryGroup";

const assistant = <img src={assistantPicture} alt="" width={32} height={32} />;

/**
 * Uses the text itself as the key, so the lines of one list should differ.
 */
const lines = (texts: readonly string[]) => texts.map((text) => <p key={text}>{text}</p>);

/**
 * The builders are called as plain functions and give nodes, which RuleNodeView draws in this
 * order.
 */
const RULES = [
  RuleHeading("一、导言"),
  RuleParagraph("参加活动前，请先阅读以下规则。参加即表示你同意本规则的全部内容。"),
  RuleHeading("1. 参与资格与范围", 2),
  RuleBullet("每个账号每天可签到一次"),
  RuleBullet("连续签到可获得额外奖励，中断后从第一天重新计算，已获得的奖励不受影响"),
];

export const Texts: GalleryGroup = {
  title: "文字",
  specimens: {
    对话: () => (
      <>
        <ChatBubble mine={false} avatar={assistant} text="你好，想写一个什么样的故事？" />
        <ChatBubble
          mine
          avatar={<CustomAvatar url="" name="林晚晴" size={32} />}
          text="一个在海边小镇开旧书店的女孩，收到了一封二十年前寄出的信。"
        />
        <ChatBubble mine={false} avatar={assistant} text="好的" />
      </>
    ),
    规则: () => <RuleNodeView nodes={RULES} />,
    // Names of eight and nine characters, one starting with two joined emoji, and one of spaces
    // only.
    用户名: () =>
      ["一二三四五六七八", "一二三四五六七八九", "👨‍👩‍👧‍👦👨‍👩‍👧‍👦海边的旧书店与信", "  "].map((name) => (
        <p key={name}>
          <UsernameText name={name} />
        </p>
      )),
    // 9999 lies just below ten thousand and 12_345 above it; the others reach into the millions
    // and hundreds of millions.
    数量: () => lines([9999, 12_345, 9_999_499, 123_456_789].map(formatCount)),
    // Ages in seconds, taken from the moment of rendering: half a minute, five minutes, two hours
    // and two days. In the fixed dates months count from 0, so 11 is December and 2 is March.
    时间: () =>
      lines([
        ...[30, 300, 7200, 172_800].map((seconds) =>
          formatFollowFeedTime(new Date(Date.now() - seconds * 1000)),
        ),
        formatFollowFeedTime(new Date(2024, 11, 31)),
        formatDateTime(new Date(2025, 2, 7, 9, 5)),
      ]),
  },
};
