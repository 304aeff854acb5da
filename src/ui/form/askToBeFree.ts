/*
 * Asks whether to publish for free when no price is given.
 */
import { decide } from "../decide";

export const askToBeFree = () =>
  decide({
    title: "没有填写价格",
    text: "将免费公开，所有人都能免费获取",
    cancelLabel: "填写价格",
    confirmLabel: "免费公开",
  });
