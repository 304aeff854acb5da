/*
 * Turns a follow-up such as "再换一个" into an instruction that stands on its own. asBefore puts the
 * latest episode's number in place of "这一集", picks the person's earlier orders out of the dialog
 * history and folds the most recent ones through completed, so that each is itself completed by
 * the one before it. The result then completes the new text. completed tries its patterns in a
 * fixed order and returns the text as it was said when nothing earlier helps.
 */
import { readScript } from "./AppScript";
import { inPlainWords } from "./inPlainWords";

/**
 * A chain of "再换一个" longer than this loses the order it repeats, and then comes out as it was
 * said.
 */
const MOST_BEFORE = 5;
const END = "[吧吗嘛呗呀啊了。！!？?\\s]*$";
const DISLIKED =
  "(?:还是|也)?(?:不要(?:这个)?|不(?:[好行对]看?笑?|太?(?:喜欢|满意))|不够好|没意思|一般)[了啊呀]*";
const ANOTHER =
  "(?:(?:那就?|请|麻烦|帮我|能不能|可以)*(?:[再重另]新?[换来改想取起写]|换)(?:[一别另]?个(?:别的)?|一?[次遍版场]|[换改想]|几个|别的)(?:看看|试试)?|再[来换])";
/** "再换一个", "还是不好笑": the same once more. */
const ONCE_MORE = new RegExp(`^(?:(?:${DISLIKED}[，。\\s]*)?${ANOTHER}|还是${DISLIKED})${END}`);
const REPEATABLE = /[换加再多重写来更想取]|起.*名/;
/** "再长一点" */
const MORE = new RegExp(
  `^(?:还不够，?)?(?:能不能|可不可以|可以|那就?|请|帮我)*[再更][^，。第]{1,6}一?[点些]${END}`,
);

/** "这一集能不能再感人一点" */
const THIS_EPISODE = /^(?:[这那本]一?集|这里|这段)|(?<=^[^，。]{0,12})[这本]一?集/;
const LEADS_OVER = /^(?:哦|嗯|对了|，)*(?:比如说?|然后|接着|接下来)[，\s]*/;
/** "比如唐豆第一天就坐错教室", "最后再来个彩蛋": still about the same episode. */
const GOES_ON = new RegExp(
  `^(?!.*(?:第.{1,3}[集话]|最后一[集场]|结局|标题|[片剧]名|名字|角色|人物|整|全))(?:(?:比如|然后|接着|接下来).|最后(?:再|让|加|来)|(?:有点|是不是|会不会)?太[^，。]{1,4}了)`,
);

/** "我说错了，不是县城，是渔村", "三天太长了，一天就行": only where it was just said. */
const CORRECTED =
  /(?<=^|[，。！\s])(?=(?:应该)?(?:不是[^，。是不]{2,8}[，\s]*(?:而|应该)?是|是[^，。是不]{2,8}[，\s]*而?不是)|[一二两三四五六七八九十\d]+(?:分钟|小时|天|年|个月|岁|次|块)太.+就)/;

const EPISODE = "第[^，。第]{1,3}[集话]|最后一集";
/** "不对，我是说第五集" */
const INSTEAD = new RegExp(
  `^(?=.{0,12}(?:不[对是]|错|说))[^第]{0,16}(${EPISODE})(?:[，\\s]*(?:而?不是|不要[动改])(?:${EPISODE}))?${END}`,
);
/** "第二集也来一个这样的" */
const ALSO = new RegExp(
  `^[^第]{0,12}(${EPISODE})(?:也|同样)[^，。第]{0,8}(?:这样|一样|这么)[^，。第]{0,4}${END}`,
);

/** "刚才那个不要了", "加错了，撤回" */
const UNDONE = new RegExp(
  `^(?:[^，。第]{0,6}[，。\\s]+)?(?:(?:还是|把)?(?:刚才?|刚刚|上面|前面|上一?)(?:[那这]?[个场段句]|加的|写的|改的)+(?:戏|情节)?(?:还是|都|给我)*(?:不要|删|去掉|取消)(?:了|掉)?|撤[回销](?:一下|刚才的)?)${END}`,
);
/** "第2集加一场戏，林夏丢了钥匙" */
const ADDED =
  /^(第[^，。第]{1,3}[集话]|最后一集)(?:[里中再请嘛呢，：]|可以|我想|加上?|让|来|安排|写|一?[个场段](?:戏|情节)?|最后|结尾|一?开头|那里)*([^，。]{4,})/;

type Said = Readonly<Record<string, unknown>>;

/** Completes what only makes sense after what was said before it. */
export function asBefore(said: string, sent: unknown): string {
  const latest = readScript(sent).latest?.[0];
  const text = latest ? said.replace(THIS_EPISODE, `第${latest}集`) : said;
  const { dialogHistory } = (sent ?? {}) as { readonly dialogHistory?: unknown };
  const orders = (Array.isArray(dialogHistory) ? (dialogHistory as Said[]) : [])
    .filter(({ isUser, metadata }) => isUser && isChange((metadata ?? {}) as Said))
    .map(({ content }) => String(content));
  // The history may already end with the very message being completed. Left in, a "再换一个" would
  // repeat itself instead of the order before it.
  const others = orders.at(-1) === text ? orders.slice(0, -1) : orders;
  // The fold starts from an empty former order, which contains no episode and nothing to repeat,
  // so the oldest order stands as it is.
  return completed(text, others.slice(-MOST_BEFORE).reduce(after, ""));
}

const isChange = ({ mode, isTalk }: Said) => mode === "detail" || (mode === "edit" && !isTalk);

const after = (former: string, text: string) => completed(text, former);

function completed(text: string, former: string): string {
  if (ONCE_MORE.test(text) && REPEATABLE.test(former)) return former;
  const [, where, added] = ADDED.exec(inPlainWords(former)) ?? [];
  // After "第2集加一场戏，林夏丢了钥匙", the words "刚才那个不要了" become "删掉第2集林夏丢了钥匙的戏". This comes before the
  // check for an episode because ADDED has already captured one.
  if (added && UNDONE.test(text)) return `删掉${where}${added}的戏`;
  const place = new RegExp(EPISODE);
  const [there] = place.exec(former) ?? [];
  // Everything below carries an episode over from the former order, so without one there is
  // nothing to complete.
  if (!there) return text;
  // CORRECTED consists of lookarounds and matches no characters, so replace inserts the episode
  // without removing a word: "三天太长了，一天就行" becomes "第2集三天太长了，一天就行".
  if (CORRECTED.test(text)) return text.replace(CORRECTED, there);
  if (MORE.test(text)) return there + text;
  if (THIS_EPISODE.test(text)) return text.replace(THIS_EPISODE, there);
  if (GOES_ON.test(text)) return there + text.replace(LEADS_OVER, "");
  const [, other] = ALSO.exec(text) ?? [];
  // Repeats the whole former order for the other episode. The pattern isn't global, so a second
  // episode mentioned later in that order stays.
  if (other) return former.replace(place, other);
  const [, meant] = INSTEAD.exec(text) ?? [];
  if (!meant) return text;
  const moved = former.replace(place, meant);
  // A scene added to the wrong episode has to go as well: "不对，我是说第五集" gives
  // "第五集加一场戏，林夏丢了钥匙。删掉第2集林夏丢了钥匙的戏". Orders whose captured part ends in 点, 些 or 戏 are moved without
  // such a removal.
  return added && !/[点些戏]$/.test(added) ? `${moved}。删掉${where}${added}的戏` : moved;
}
