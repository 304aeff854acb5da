const MOST_BEFORE = 5;
const END = "[吧吗嘛呗呀啊了。！!？?\\s]*$";
const DISLIKED =
  "(?:还是|也)?(?:不(?:[好行对]看?笑?|太?(?:喜欢|满意))|不够好|没意思|一般)[了啊呀]*";
const ANOTHER =
  "(?:那就?|请|麻烦|帮我|能不能|可以)*(?:[再重另]新?[换来改想取起写]|换)(?:[一别另]?个(?:别的)?|一?[次遍版场]|[换改想]|几个|别的)(?:看看|试试)?";
/** "再换一个", "还是不好笑": the same once more. */
const ONCE_MORE = new RegExp(`^(?:(?:${DISLIKED}[，。\\s]*)?${ANOTHER}|还是${DISLIKED})${END}`);
const REPEATABLE = /[换加再多重写来更]|起.*名/;
/** "再长一点" */
const MORE = new RegExp(`^(?:还不够，?)?[再更][^，。第]{1,6}一?[点些]${END}`);

const EPISODE = "第[^，。第]{1,3}[集话]|最后一集";
/** "不对，我是说第五集", "第二集也来一个这样的" */
const ELSEWHERE = [
  new RegExp(
    `^(?=.{0,12}(?:不[对是]|错|说))[^第]{0,16}(${EPISODE})(?:[，\\s]*(?:而?不是|不要[动改])(?:${EPISODE}))?${END}`,
  ),
  new RegExp(
    `^[^第]{0,12}(${EPISODE})(?:也|同样)[^，。第]{0,8}(?:这样|一样|这么)[^，。第]{0,4}${END}`,
  ),
];

/** "刚才那个不要了", "加错了，撤回" */
const UNDONE = new RegExp(
  `^(?:[^，。第]{0,6}[，。\\s]+)?(?:(?:还是|把)?(?:刚才?|刚刚|上面|前面|上一?)(?:[那这]?[个场段句]|加的|写的|改的)+(?:戏|情节)?(?:还是|都|给我)*(?:不要|删|去掉|取消)(?:了|掉)?|撤[回销](?:一下|刚才的)?)${END}`,
);
/** "第2集加一场戏，林夏丢了钥匙" */
const ADDED =
  /^(第[^，。第]{1,3}[集话]|最后一集)(?:[里中再请，：]|可以|我想|加上?|让|来|安排|写|一?[个场段](?:戏|情节)?|最后|结尾|一?开头|那里)*([^，。]{4,})/;

type Said = Readonly<Record<string, unknown>>;

/** Completes what only makes sense after what was said before it. */
export function asBefore(text: string, sent: unknown): string {
  const { dialogHistory } = (sent ?? {}) as { readonly dialogHistory?: unknown };
  const orders = (Array.isArray(dialogHistory) ? (dialogHistory as Said[]) : [])
    .filter(({ isUser, metadata }) => isUser && isChange((metadata ?? {}) as Said))
    .map(({ content }) => String(content));
  const others = orders.at(-1) === text ? orders.slice(0, -1) : orders;
  return completed(text, others.slice(-MOST_BEFORE).reduce(after, ""));
}

const isChange = ({ mode, isAnew, isTalk }: Said) => (mode === "edit" && !isTalk) || isAnew;

const after = (former: string, text: string) => completed(text, former);

function completed(text: string, former: string): string {
  if (ONCE_MORE.test(text) && REPEATABLE.test(former)) return former;
  const [, where, added] = ADDED.exec(former) ?? [];
  if (added && UNDONE.test(text)) return `删掉${where}${added}的戏`;
  const place = new RegExp(EPISODE);
  const [there] = place.exec(former) ?? [];
  if (!there) return text;
  if (MORE.test(text)) return there + text;
  const [, meant] = ELSEWHERE.map((words) => words.exec(text)).find(Boolean) ?? [];
  return meant ? former.replace(place, meant) : text;
}
