/*
 * Turns a message that leans on earlier ones into a request that can be read alone. It first tries
 * two direct cases: a bare place that answers "哪一集", and a bare 《title》 after talk of a title.
 * Otherwise it folds the last few change requests and the new message through `completed`, so each
 * is completed by the already completed one before it.
 */
import { readScript } from "../changes/AppScript";
import { EPISODE } from "./inPlainWords";
import { PLACE_ALONE } from "./requestsAmong";
import { withoutCourtesy } from "./requestsNothing";

const MOST_BEFORE = 5;
const END = "[吧吗嘛呗呀啊了。！!？?\\s]*$";
const DISLIKED =
  "(?:这个|还是|也)*(?:不要(?:这个)?|不(?:[好行对][看听笑]?|太?(?:喜欢|满意))|不够好|没意思|一般)[了啊呀]*";
const ANOTHER =
  "(?:(?:那就?|请|麻烦|帮我|能不能|可以)*(?:[再重另]新?[换来改想取起写]|换)(?:[一别另]?个(?:别的)?|一?[次遍版场]|[换改想]|几个|别的)(?:看看|试试)?|再[来换])";
/** Repeats the previous request: "再换一个", "还是不好笑". */
const ONCE_MORE = new RegExp(`^(?:(?:${DISLIKED}[，。\\s]*)?${ANOTHER}|还是${DISLIKED})${END}`);
const REPEATABLE = /[换加再多重写来更想取]|起.*名/;
/** Is about the episode that was named before: "再长一点". */
const MORE = new RegExp(
  `^(?:还不够，?)?(?:能不能|可不可以|可以|那就?|请|帮我)*[再更][^，。第]{1,6}一?[点些]${END}`,
);
/** Refers to the episode that was named before: "这一集能不能再感人一点". */
const THIS_EPISODE = /^(?:[这那本]一?集|这里|这段)|(?<=^[^，。]{0,12})[这本]一?集/;
const PLACE = new RegExp(EPISODE);

/** Matches "第2集的标题" in "第2集的标题不好，换一个". */
const TITLE = /(?:(?:第[^，。第]{1,3}|每一?)[集话]的?)?(?:标题|[片剧]名|题目|(?<=集的?)名字)/;
const TITLE_ALONE = /(?<=^[^，。《第题名]{0,8})《[^》]+》(?=[^，。]{0,6}$)/;

type Said = Readonly<Record<string, unknown>>;

/** Completes a message that makes sense only after earlier ones, such as "再换一个". */
export function completeFollowUp(said: string, sent: unknown): string {
  // Only the new message takes its "这一集" from the script. Earlier ones are resolved by
  // `completed`, from the request before them.
  const latest = readScript(sent).latest?.[0];
  const text = latest ? said.replace(THIS_EPISODE, `第${latest}集`) : said;
  const before = saidBefore(said, sent);
  const question = messagesIn(sent).findLast(({ isUser }) => !isUser);
  const place = withoutCourtesy(text);
  if (PLACE_ALONE.test(place) && String(question?.content).includes("哪一集"))
    return place + String(before.at(-1)?.content);
  // After "第2集的标题不好，换一个", the reply "叫《海》吧" becomes "第2集的标题《海》".
  const [title] = TITLE_ALONE.exec(text) ?? [];
  const [titled] = TITLE.exec(String(before.at(-1)?.content)) ?? [];
  if (title && titled) return titled + title;
  return before
    .filter(({ metadata }) => isChange((metadata ?? {}) as Said))
    .slice(-MOST_BEFORE)
    .map(({ content }) => String(content))
    .concat(text)
    .reduce(completed, "");
}

function messagesIn(sent: unknown): readonly Said[] {
  const { dialogHistory } = (sent ?? {}) as { readonly dialogHistory?: unknown };
  return Array.isArray(dialogHistory) ? (dialogHistory as Said[]) : [];
}

/**
 * The history may already end with the current message, which must not count as its own
 * predecessor.
 */
function saidBefore(said: string, sent: unknown): readonly Said[] {
  const spoken = messagesIn(sent).filter(({ isUser }) => isUser);
  return spoken.at(-1)?.content === said ? spoken.slice(0, -1) : spoken;
}

const isChange = ({ mode, isTalk }: Said) => mode === "detail" || (mode === "edit" && !isTalk);

/**
 * After "给第2集换个结尾", "再换一个" repeats that request whole, and a following "再长一点" becomes "第2集再长一点".
 * Without an episode in the former request, the text stays as it is.
 */
function completed(former: string, text: string): string {
  if (ONCE_MORE.test(text) && REPEATABLE.test(former)) return former;
  const [there] = PLACE.exec(former) ?? [];
  if (!there) return text;
  return MORE.test(text) ? there + text : text.replace(THIS_EPISODE, there);
}
