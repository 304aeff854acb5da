const ANEW = /重写|重新|重来|再写一遍/;

/** What people say to have scenes written, around what these are to be like. */
const ASKING =
  /第?\s*[0-9一二两三四五六七八九十]+\s*[集话]|下一?[集话]|每集|分集|剧集|批量|多集|所有|全部|一起|继续|接着|生成|创作|细化|写|请|麻烦|帮[我忙]|给我|我?想?要|详细|完整|剧本|内容|场景|对[话白]|一下|都|[的把和吧了]|[\p{P}\s]/gu;

/** Whether somebody wants what is written to be different, and not only that it be written. */
export const isChangeWish = (text: string): boolean =>
  !ANEW.test(text) && text.replace(ASKING, "") !== "";
