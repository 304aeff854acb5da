import { pages } from "../../kernel/PageStack";
import { confirm } from "../confirm";

const LOSS = "还没有保存或上传完的内容可能会丢失。";

/** For a form that nothing keeps once it is closed. */
export const askToLeave = () =>
  confirm({
    title: "离开此页？",
    text: LOSS,
    cancelLabel: "继续编辑",
    confirmLabel: "离开",
  });

/** What to say in a question before all pages close, if somebody has begun something on one of them. */
export const lossOnPages = () => pages.entries.some((entry) => entry.wouldLose()) && LOSS;
