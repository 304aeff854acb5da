const ASKING = "你?能(?:不能)?(?![量力干])|你?可(?:不可)?以(?=.{3})|要不要|不如|要不然?|干脆|最好";
const APPROVING = "(?<![更变])(?:好|可以|行)(?:吗|不(?:[好行]|可以)?)|怎么样|如何";
const COURTESY = new RegExp(
  `^(?:请|麻烦|${ASKING}|帮我|帮忙|给我|我?(?:想要?|希望)看到?|我(?:想要?|要|觉得|希望)|希望|想|嗯|好的?，|那就?|直接|然后|另外|同时|顺便|还有|只改|[只就光再](?=[把让给删重第])|先(?=[把别删让给加])|还是(?=[把让给加删]))+|` +
    `(?:一下|你?觉得|${APPROVING}|就(?:行|好|可以)了?|谢谢你?|辛苦了?|(?<![酒网])吧|呗|嘛|啊|呀|啦|哦|哈|[\\s，。！~～])+$`,
  "g",
);
/** "第二集开头能不能先来一段……", "第1集我觉得可以让……": they may name the place first. */
const AFTER_PLACE = new RegExp(
  `^((?:第[^，]{1,3}[集话场])*的?(?:开头|中间|结尾|结局|最后)?，?)(?:(?:${ASKING}|[我俺](?:觉得|希望|(?:想要?|要)(?:看到?)?)|这[次回]要?|可以)先?|先(?=别))+(?=.{3})`,
);

/** Asked of somebody who is to do it, and not to find out. */
const POLITE = new RegExp(
  `^(?:请问|第[^，]{1,3}[集话场]|开头|中间|结尾|最后)*(?:${ASKING})|(?:${APPROVING})[？?]?$|` +
    // "片名叫《海》吧？"
    "(?:^[把让给加删]|[改换]成|改名|叫《).*吧[？?]$",
);
/** "女主角的名字能不能改成沈安？", "时间能改成凌晨吗": asked amid the order. */
const ASKED_AMID =
  /(?<=^[^，“《]{2,16})(?:能不能|可不可以|能否|(?<!不)(?:能|可以)(?=[^，]*[吗不嘛][？?]*$))再?(?=[换改加删重写少多早晚让])/;
const APPROVED = new RegExp(`(?:${APPROVING})[？?]*$`);
const QUESTION = /(?:[？?吗]|(?<=[》了])不(?=[？?]))+$/;

/** "别改第1集", "除了第2集都更搞笑": what is to stay is easily taken for what is to change. */
const SPARED =
  /(?:别|不要|不用|不必|不许|先不|不能)(?:再|急着?|去|乱|随便|把.*)*(?:动(?!手)|改|删|换|写|加|碰|调)(?![^“《]*[”》])|(?<!删)除[了第]/;

/** "想好了就写吧", "开始写吧": after all that is wanted has been said. */
export const GO_AHEAD =
  /^(?:[你您请]|想好了?|好了?|可以|那|就|先|这[么样]|现在|直接|快|去|帮我|开始)*(?:写|生成|动笔|开始)(?:[了着吧啊]|出来)*[\s\p{P}]*$/u;

/** An order as one would give it to a good friend. */
export const withoutCourtesy = (text: string): string =>
  (POLITE.test(text) || ASKED_AMID.test(text)
    ? text.replace(ASKED_AMID, "").replace(APPROVED, "").replace(QUESTION, "")
    : text
  )
    .replace(COURTESY, "")
    .replace(AFTER_PLACE, "$1");

/** Whether somebody asks, thanks or says what is to stay. */
export function ordersNothing(text: string): boolean {
  const words = withoutCourtesy(text);
  return !words || SPARED.test(words) || QUESTION.test(words);
}
