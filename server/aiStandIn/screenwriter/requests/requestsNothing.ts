const ASKING = "你?能(?:不能)?(?![量力干])|你?可(?:不可)?以(?=.{3})|要不要|不如|要不然?|干脆|最好";
const APPROVING =
  "(?<!问[^，]{0,8})(?:(?<![更变])(?:好|可以|行)(?:吗|不(?:[好行]|可以)?)|怎么样|如何)";
const HESITATING =
  "[哎唉诶欸]+[呀哟]?|[嗯呃额]+(?!头)|[哇哦噢喔]+|(?:哈哈|呜呜|嘿嘿)+|[嗨嘿喂][~～]*|[eh]m+";
/** Makes clear what was meant: "我的意思是第2集", "我是说第2集". */
const CLARIFYING =
  "我(?:的意思|(?:刚才?)?[说想]的)是，?|我(?:就|其实|本来)*是(?:想说?|说)|其实|还有就是";
const WISHING =
  "[我俺]们?(?:更|还是|还|就|在)*(?:(?:想(?!了)[要着]?|要|希望)(?:看到?)?|觉得|建议)|希望|建议";
const COURTESY = new RegExp(
  `^(?:${HESITATING}|${CLARIFYING}|${WISHING}|请问?|麻烦|[你您]?给(?=[改换写重删])|[你您](?=[给帮把重改加删换再让先写])|我(?:老伴|老[婆公板妈爸]|妈妈?|爸爸?|朋友|同事|[女儿]儿?子?|孩子|奶奶|爷爷)们?说(?=.{6})|${ASKING}|帮我|帮忙|给我|想|好的?，|那就?|直接|然后|另外|同时|顺便|还有|只改|[只就光再](?=[把让给删重第])|先(?=[把别删让给加写])|还是(?![不没])|算了(?=.)|(?:不行|不对)(?=.{4})|对了(?=.)|是(?=第.{1,3}集))+|` +
    `(?<![说问喊][^，。]{0,4})(?:(?<!了)一下|[你您](?:觉得|看(?=$|[，呢吧？]))|${APPROVING}|就(?:行|好|可以)了?|谢谢[你您]?|辛苦了?|(?<![酒网])吧|呗|嘛|啊|呀|啦|哦|哈|(?<=》)好了|[\\s，。！~～]){1,12}$`,
  "g",
);
/** Finds a courtesy after the episode's name: "第二集开头能不能先来一段……", "第1集我觉得可以让……". */
const AFTER_PLACE = new RegExp(
  `^((?:第[^，]{1,3}[集话场]|最后一[集场])*的?(?:开头|中间|结尾|结局|最后)?，?)(?:(?:${ASKING}|${CLARIFYING}|${WISHING}|这[次回]要?|可以)先?(?:看到)?|先(?=[别来加让写])|就(?=[让把加])|应该(?=写)|想要?(?=[^，]{1,4}[点些](?:$|，)))+(?=.{3})`,
);
/** Finds courtesies inside a request: "我觉得" and "比较好" in "标题我觉得叫钟声比较好". */
const AMID_REQUEST = new RegExp(
  `(?<=^[^，“《]{2,8})(?:${WISHING}|[帮给]我|想)(?:还是|应该|可以|就)*(?=[改换叫放删起取])|(?<=[改换叫放][^，”》]{2,12})(?:比较|会?更)好$`,
  "g",
);

/** A request that is politely put as a question: "能不能加一场戏". */
const POLITE = new RegExp(
  `^(?:请问|第[^，]{1,3}[集话场]|开头|中间|结尾|最后)*(?:${ASKING})|(?:${APPROVING})[？?]?$|` +
    // Matches "片名叫《海》吧？"
    "(?:^[把让给加删]|[改换]成|改名|叫《).*吧[？?]$",
);
/** Finds "能不能" in "女主角的名字能不能改成沈安？", and "能" in "时间能改成凌晨吗". */
const ASKED_AMID =
  /(?<=^[^，“《]{1,16})(?:能不能|可不可以|能否|是不是可以|(?<!不)(?:能|可以)(?=[^，]*[吗不嘛][？?]*$))再?(?=[换改加删重写少多早晚让别从]|[^，“]{1,8}[点些](?:[呢吗嘛？?]|$))/;
const APPROVED = new RegExp(`(?:${APPROVING})[？?]*$`);
const QUESTION = /(?:[？?吗]|来着[啊呀]?|(?<=[》了])不(?=[？?]))+$/;

/** Names what is to stay: "别改第1集", "除了第2集都更搞笑". */
const SPARED =
  /(?:别|不要|不用|不必|不许|先不|不能)(?:再|急着?|去|乱|随便|把.*)*(?:动(?!手)|改|删|换|写(?!.{2,}了$|得?[那这]么|太)|加|碰|调)(?![^“《]*[”》])|(?<!删)除[了第]/;

/** Tells the screenwriter to begin, and nothing else: "想好了就写吧", "开始写吧". */
export const GO_AHEAD =
  /^(?:[你您请]|想好了?|好了?|可以|那|就|先|这[么样]|现在|直接|快|去|帮我|开始)*(?:写|生成|动笔|开始)(?:[了着吧啊]|出来)*[\s\p{P}]*$/u;

/** Removes courtesies and polite questions: "请把标题改成《海》好吗" becomes "把标题改成《海》". */
export const withoutCourtesy = (text: string): string =>
  (POLITE.test(text) || ASKED_AMID.test(text)
    ? text.replace(ASKED_AMID, "").replace(APPROVED, "").replace(QUESTION, "")
    : text
  )
    .replace(COURTESY, "")
    .replace(AFTER_PLACE, "$1")
    .replace(AMID_REQUEST, "");

/** Whether a message is only a question or a courtesy, or names what is to stay. */
export function requestsNothing(text: string): boolean {
  const words = withoutCourtesy(text);
  return !words || SPARED.test(words) || QUESTION.test(words);
}
