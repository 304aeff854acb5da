/*
 * Decides whether a clause brings a new character into the script, and words the result as a
 * `Portrait`. `introductionIn` sets aside clauses about the present cast, cuts off a leading
 * episode and evens out the wording. Then `includedIn`, `addedIn` and `relativeIn` are tried in
 * turn, and the first result wins. The clauses that follow are consulted too, since a name or
 * "也算一个角色" there can settle a doubtful case.
 */
import type { AppScript } from "../changes/AppScript";
import { isName, isSomebody } from "../people/readNewcomer";
import { KIND } from "../people/relations";
import { NUMBER } from "../../../readNumber";
import { type Clause, describedIn, newcomer, type Portrait } from "./Portrait";

const EPISODE = /^(?:在?(?:第[^，]{1,3}[集话]|前[^，]{1,2}集|最后一集)[里中]?)/;
const EAGER =
  "(?:再|多|还|也|都|就|想|得|要|该|应该|可以|需要|最好|新|是不是|感觉|觉得|好像|请|麻烦|(?:故事|剧)里面?)*";
/**
 * Captures the number alone, without its measure word. `ADDED` uses it twice, so further capturing
 * groups in here would shift its results.
 */
const COUNTED = `(?:(${NUMBER}|几)?(?:[个位名只条头匹]|对(?=.{0,2}(?:双胞胎|情侣|夫妻|姐妹|兄弟))))`;
const ADDED = new RegExp(
  `^(?:给|让)?(.{0,6}?)${EAGER}(?:(?:增加|添加?|加)[上入]?(?:${COUNTED}|(?![上入]))|(?:(?:安排|来|养|有|写|补|缺|少|配|找|弄|搞|差|碰[到见]|遇[到见])[上了]?|^(?!名))${COUNTED})(.+)$`,
);
const COUNT_FIRST = new RegExp(`^${COUNTED}`);
/** Matches "米粒有八个兄弟姐妹", which brings in no newcomers. */
const HAS_MANY = /^.+[有养]了?[^一两][个只]/;
/**
 * Rejects what is counted but is nobody, such as the "外号" in "有个外号".
 */
const NOBODY = /^(?:[叫是]|人(?!物|$))|[名号]$/;
const INCLUDED = new RegExp(
  `^(?:把|让)?(.{2,12}?)${EAGER}(?:加(?:上|进[来去]?|入)?|写进[来去]|[写算带]上|很?重要|不能少|出场|登场|出现|在里面|有戏份|有$|(?<=也)要$|来一?[个位只]|算一个|(?:是|算|当|作为)一?个?(?:角色|人物))$`,
);
const NAMED = new RegExp(`^(?:[他她它]|名字)?(?:就?叫|名叫|姓|(?:${NUMBER})[多几来]?岁)`);
/** Matches "邻居天天来借东西", and captures "邻居" and "天天来借东西". */
const DOING = new RegExp(
  `^(${KIND})((?:老|总|天天|每天|经常|在|会(?![主长])|爱|喜欢|暗恋|想|是|专门|负责|来|跟|和|对|很|特别).+)(?<!戏|镜头|场面|画面|情节|剧情)$`,
);
const RELATIVE = new RegExp(`^(.{2,4}(?:以前)?的(?:${KIND}))(.+)$`);
const IS_ONE = /^(?:也|还|就)*(?:是|算)一?个?(?:角色|人物)|[写加]进[来去]|^[叫姓]/;
/** Matches "再加个刺客", but not "路上遇到一只猫". */
const JOINS = /^(?:再|还|也|另外|然后)*(?:[加添来要]|安排)/;

/** Reads who is to join the cast: "加个院长", "她弟弟也写进来". */
export function introductionIn(clause: Clause): Portrait | undefined {
  const { words, script, isOfScene } = clause;
  if (isOfCast(words, script) || (isOfScene && !JOINS.test(words))) return undefined;
  const [place = ""] = EPISODE.exec(words) ?? [];
  // With 林夏 as the lead, "第2集她弟弟也写进来" becomes "林夏的弟弟也写进来" here, and the episode is kept aside in
  // `place`.
  const request = words
    .slice(place.length)
    .replace(/^[^，]{1,5}的(?=有)/, "")
    .replace(/俩(?=[^，]{2})/, "两个")
    .replace(/一[群伙]/, "几个")
    // "她" in "她弟弟" means the lead.
    .replace(
      /^[他她](?!们)的?/,
      script.characters[0]?.name ? `${script.characters[0].name}的` : "",
    );
  const told =
    includedIn(request, script) ?? addedIn(request, clause) ?? relativeIn(request, clause);
  // The episode goes back in front, giving "第2集加一个". The ending 个 must stay, because `isNewcomer`
  // recognizes a newcomer by it.
  return told && { ...told, before: place + told.before };
}

export const isOfCast = (words: string, { characters }: AppScript) =>
  characters.some(
    ({ name = "" }) => words.startsWith(name) && /^[叫是]/.test(words.slice(name.length)),
  );

const isCast = (who: string, { characters }: AppScript) =>
  characters.some(({ name }) => name === who);

/** Finds the newcomer "邻居" in "邻居也写进来". */
function includedIn(request: string, script: AppScript): Portrait | undefined {
  const [, who] = INCLUDED.exec(request) ?? [];
  return who && !isCast(who, script) && isSomebody(who) ? newcomer(who) : undefined;
}

/** Reads "陈爷爷的儿子在国外，也算一个角色". */
function relativeIn(request: string, { next, script }: Clause): Portrait | undefined {
  const [, relative = "", known = ""] = RELATIVE.exec(request) ?? [];
  // A name right after the relative is enough. Any other words need a later clause that makes the
  // relative a character.
  const isOne = known.startsWith("叫") || (known && next.some((other) => IS_ONE.test(other)));
  return isOne && !isCast(relative, script) ? newcomer(relative, known) : undefined;
}

/** Reads "加个院长", "店里来了两个老人" and "几个大学生". */
function addedIn(request: string, { words, next, told, script }: Clause): Portrait | undefined {
  // The number lands in `some` after 加 or 添 and in `many` after other verbs, and is "一" if none
  // was said. So "加个院长" gives "加一个", and "店里来了两个老人" gives "加两个".
  const [, before = "", some, many = "一", who = ""] = ADDED.exec(request) ?? [];
  if (!who || NOBODY.test(who) || HAS_MANY.test(request)) return undefined;
  const isNamed = next.some((other) => NAMED.test(other));
  // "一只会说话的猫" after "加个角色，元宝" describes 元宝, and brings in nobody else.
  if (told && COUNT_FIRST.test(request)) return undefined;
  // After a clause about one of the cast, "有个……" may just go on about them, so a newcomer needs a
  // name or an age in a later clause.
  if (describedIn(told) && !isNamed) return undefined;
  const whose = hostIn(before, script);
  if (whose === undefined) return undefined;
  // Splits "加个邻居天天来借东西" into "邻居" and "天天来借东西". This is tried only if the clause was not reworded
  // or cut before.
  const [, kind, deed] = (words === request && DOING.exec(who)) || [];
  if (kind && deed) return { before: `${whose}加一个`, clauses: [kind, deed] };
  return isSomebody(who) ? { before: `${whose}加${some ?? many}个`, clauses: [who] } : undefined;
}

/** Gives "给林夏" for "林夏", "给大家" for "他们", and "" for a place such as "店里". */
function hostIn(before: string, script: AppScript): string | undefined {
  const owner = script.characters.find(({ name }) => name && before.startsWith(name))?.name;
  // An empty host means that nobody is named, which is fine. Words that are neither a place nor a
  // name give undefined, and `addedIn` then drops the clause.
  const host = owner ?? before.replace(/^.*[里中上下边旁]$/, "");
  if (!host) return "";
  if (/^[他她]们(?:[俩两]?个?|家里?)$/.test(host)) return "给大家";
  return owner || isName(host) ? `给${host}` : undefined;
}
