import { confirm } from "../confirm";

/** For a form that nothing keeps once it is closed. */
export const askToLeave = () =>
  confirm({
    title: "离开此页？",
    text: "还没有保存或上传完的内容可能会丢失。",
    cancelLabel: "继续编辑",
    confirmLabel: "离开",
  });
