/*
 * Turns a message that leans on earlier talk into an order that can stand alone, using the
 * author's messages in the dialog history. The cases are tried from the narrowest to the most
 * general, and the first that fits returns: second thoughts within the message, the answer to a
 * complaint, a bare place, a reversal, a withdrawal, another episode, and at last a mere
 * completion. Where the former order should no longer hold, it is returned as unwanted beside the
 * new text.
 */
import { readScript } from "../changes/AppScript";
import { EPISODE } from "./inPlainWords";

const MOST_BEFORE = 5;
const END = "[吧吗嘛呗呀啊了。！!？?\\s]*$";
const DISLIKED =
  "(?:这个|还是|也)*(?:不要(?:这个)?|不(?:[好行对][看听笑]?|太?(?:喜欢|满意))|不够好|没意思|一般)[了啊呀]*";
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
const LEADS_OVER = /^(?:哦|嗯|对了|那|就|比如说?|然后|接着|接下来|[，\s])+/;
/** These are of the whole script, or of another place than was named before. */
const ELSEWHERE = "第.{1,3}[集话]|最后一[集场]|彩蛋|结局|标题|[片剧]名|名字|角色|人物|整|全";
/** "比如唐豆第一天就坐错教室", "最后再来个彩蛋": still about the same episode. */
const GOES_ON = new RegExp(
  `^(?!.*(?:${ELSEWHERE}))(?:(?:比如|然后|接着|接下来).|(?:哦|那|就|，|\\s)*改成|.*也[请帮我]*(?:[写加放]进|[写加]上)|最后(?:再|让|加|来)|(?:有点|是不是|会不会)?太[^，。]{1,4}了)`,
);

/** "我说错了，不是县城，是渔村": only where it was just said. */
const CORRECTED =
  /(?<=^|[，。！\s])(?=(?:应该)?(?:不是[^，。是不]{2,8}[，\s]*(?:而|应该)?是|是[^，。是不]{2,8}[，\s]*而?不是))/;

const PLACE = new RegExp(EPISODE);
/** "不对，我是说第五集", "不对不对 是第五集打架 第四集别动" */
const INSTEAD = new RegExp(
  `^(?=.{0,12}(?:不[对是]|错|说|应该))[^第]{0,16}(?:(?<=不是)(?:${EPISODE})[，\\s]*(?:而?是)?)?(${EPISODE})([^，。第\\s]{0,4}?)的?(?:[，\\s]*(?:而?不是|(?:不要|别)[动改])?(?:${EPISODE})(?:别动)?)?${END}`,
);
/** "搁最后一集": where what was said before is to happen. */
const PLACE_ALONE = new RegExp(
  `^(?:就|那)?[放搁加写][在到进]?((?:${EPISODE})(?:的?(?:最后|结尾|开头|中间))?)里?${END}`,
);
/** "把“队长”都改成“雷队”", and then "还是改回来吧" */
const REPLACED = /“([^”]+)”都?[改换]成“([^”]+)”/;
const REVERTED = /^[^，。第]{0,6}[，。\s]*(?:还是|都|再)*(?:[改换变]回[来去]|原来的好)/;
/** "第二集也来一个这样的" */
const ALSO = new RegExp(
  `^[^第]{0,12}(${EPISODE})(?:也|同样)[^，。第]{0,8}(?:这样|一样|这么)[^，。第]{0,4}${END}`,
);

const FORMER = "(?:刚才?|刚刚|上面|前面|上一?)(?:[那这]?[个场段句]|加的|写的|改的)+(?:戏|情节)?";
const MISTAKEN = "(?<!我)[删改加写弄]错了";
/** "刚才那个不要了", "加错了，撤回" */
const UNDONE = new RegExp(
  `^(?:[^，。第]{0,6}[，。\\s]+|[哎呀啊额哦]+)?(?:(?:还是|把)?${FORMER}(?:还是|都|给我)*(?:不要|删|去掉|取消)(?:了|掉)?|撤[回销](?:一下|刚才的)?|${MISTAKEN}|(?:${MISTAKEN}[，\\s]*)?恢复(?:一下)?)${END}`,
);
/** "片名太长了", and then "换个霸气点的"; "结尾那句话不好", and then "改成“走吧。”" */
const UNFINISHED: readonly (readonly [subject: RegExp, wish: RegExp])[] = [
  [
    /(?:(?:第[^，。第]{1,3}|每一?)[集话]的?)?(?:标题|[片剧]名|题目|(?<=集的?)名字)/,
    /(?<=^[^，。《题名]{0,8})《[^》]+》(?=[^，。]{0,6}$)|(?<=^(?:[^，。]{1,8}，)?)(?:再|就|那)*[换来要]一?个?[^，。第]{1,8}的$/,
  ],
  [
    /(?:第[^，。第]{1,3}[集话]的?)?(?:第一|最后|结尾|开头)的?[那这]?一?句(?:台词|话)?/,
    /^(?:那?就)?[改换]成[“：:].+$/,
  ],
];
const MOST_BETWEEN = 3;

type Said = Readonly<Record<string, unknown>>;

/** "第五集写短一点，哦不对，第四集", "第三集唐豆混进牢里，不对，应该是秦墨混进去" */
const SECOND_THOUGHT =
  /^(.{4,60}?)[，。\s]+[哦啊呃额]?，?(?=(?:不对|我?[说打写]错了)，?(?:第|应该|是))/;
const IS_MEANT = /^不对，(?:应该|我?是说|是)+/;

/** Completes what only makes sense after what was said before it, and tells which order is unwanted now. */
export function asBefore(said: string, sent: unknown): { said: string; unwanted?: string } {
  // With 3 as the latest, “这一集能不能再感人一点” becomes “第3集能不能再感人一点”. Without a latest episode,
  // completed() can still take the place from the former order.
  const latest = readScript(sent).latest?.[0];
  const text = latest ? said.replace(THIS_EPISODE, `第${latest}集`) : said;
  const [thought, first] = SECOND_THOUGHT.exec(text) ?? [];
  // The first half plays the part of the former order: “第五集写短一点，哦不对，第四集” becomes “第四集写短一点”.
  // Nothing is unwanted here, since the first half has not been followed yet.
  if (thought && first) return { said: after(first, text.slice(thought.length)) };

  const before = saidBefore(said, sent);
  // A complaint may have been mere talk, so this step sees the last messages of either sort. The
  // steps below use only those marked as changes.
  const whole = finished(text, before.slice(-MOST_BETWEEN));
  if (whole) return { said: whole };
  const orders = before
    .filter(({ metadata }) => isChange((metadata ?? {}) as Said))
    .map(({ content }) => String(content));
  if (PLACE_ALONE.test(text)) return { said: placed(orders.at(-1) ?? "", text) };

  // Folds the last orders from oldest to newest, so that a former “再换一个” has already been replaced
  // by what it repeated when the new message is compared with it.
  const former = orders.slice(-MOST_BEFORE).reduce(after, "");
  const [, from, to] = REPLACED.exec(former) ?? [];
  // The two names trade places: after “把“队长”都改成“雷队””, “还是改回来吧” gives “把“雷队”改成“队长””. This is an
  // order of its own, so nothing is marked as unwanted.
  if (from && REVERTED.test(text)) return { said: `把“${to}”改成“${from}”` };
  if (former && UNDONE.test(text)) return { said: "", unwanted: former };
  const moved = movedTo(text, former);
  return moved ? { said: moved, unwanted: former } : { said: completed(text, former) };
}

/** The author's messages. The last one may be the order itself. */
function saidBefore(said: string, sent: unknown): readonly Said[] {
  const { dialogHistory } = (sent ?? {}) as { readonly dialogHistory?: unknown };
  const messages = Array.isArray(dialogHistory) ? (dialogHistory as Said[]) : [];
  const spoken = messages.filter(({ isUser }) => isUser);
  return spoken.at(-1)?.content === said ? spoken.slice(0, -1) : spoken;
}

function finished(text: string, before: readonly Said[]): string | undefined {
  for (const [subject, wish] of UNFINISHED) {
    const [wished] = wish.exec(text) ?? [];
    // Takes the subject from the most recent message that has one: “片名太长了” and then “换个霸气点的” give
    // “片名换个霸气点的”. A message that names a subject itself is left alone.
    const about = before.map(({ content }) => subject.exec(String(content))?.[0]).findLast(Boolean);
    if (wished && about && !subject.test(text)) return about + wished;
  }
  return undefined;
}

const isChange = ({ mode, isTalk }: Said) => mode === "detail" || (mode === "edit" && !isTalk);

const after = (former: string, text: string) => movedTo(text, former) ?? completed(text, former);

/**
 * “搁最后一集” after “加个彩蛋” gives “最后一集，加个彩蛋”. If the last order already names an episode, or there is
 * none, the text stays as it is.
 */
const placed = (event: string, text: string): string =>
  event && !PLACE.test(event) ? `${PLACE_ALONE.exec(text)![1]}，${event}` : text;

/** "不对，我是说第五集" */
function movedTo(text: string, former: string): string | undefined {
  const [, meant, again = ""] = INSTEAD.exec(text) ?? [];
  // Words repeated after the new place must consist of characters from the former order, as 打架
  // does in “是第五集打架”. New words mean more than a change of place, so the former order isn't moved.
  const isSaidBefore = [...again].every((sign) => former.includes(sign));
  return meant && isSaidBefore && PLACE.test(former) ? former.replace(PLACE, meant) : undefined;
}

function completed(text: string, former: string): string {
  // Repeats the former order word for word, but only if it has a sign such as 换, 加 or 写. After
  // “删掉第二集”, “再换一个” doesn't delete again.
  if (ONCE_MORE.test(text) && REPEATABLE.test(former)) return former;
  const [there] = PLACE.exec(former) ?? [];
  // The steps below borrow the episode of the former order, so without one the text goes back
  // unchanged.
  if (!there) return text;
  if (IS_MEANT.test(text)) return there + text.replace(IS_MEANT, "");
  // The pattern matches a position and no characters, so the place is inserted there:
  // “我说错了，不是县城，是渔村” becomes “我说错了，第3集不是县城，是渔村” if the former order was about 第3集.
  if (CORRECTED.test(text)) return text.replace(CORRECTED, there);
  if (MORE.test(text)) return there + text;
  if (THIS_EPISODE.test(text)) return text.replace(THIS_EPISODE, there);
  // The linking words go, so that the place leads: “比如唐豆第一天就坐错教室” becomes “第3集唐豆第一天就坐错教室”.
  if (GOES_ON.test(text)) return there + text.replace(LEADS_OVER, "");
  const [, other] = ALSO.exec(text) ?? [];
  // Here the former order is copied and only its first place replaced: “第一集加一个笑话” turns into
  // “第二集加一个笑话”.
  return other ? former.replace(PLACE, other) : text;
}
