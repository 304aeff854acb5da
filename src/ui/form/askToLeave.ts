/*
 * Asks before a page is left, and warns of losses.
 */
import { pages } from "../../kernel/PageStack";
import { confirm } from "../confirm";

const LOSS = "还没有保存或上传完的内容可能会丢失。";

export const askToLeave = () =>
  confirm({
    title: "离开此页？",
    text: LOSS,
    cancelLabel: "继续编辑",
    confirmLabel: "离开",
  });

/**
 * Gives the warning itself if at least one entry would lose something, otherwise `false`.
 */
export const lossOnPages = () => pages.entries.some((entry) => entry.wouldLose()) && LOSS;
