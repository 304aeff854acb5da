/*
 * Finds out whether a clause brings somebody new into the story and gives the order to add them,
 * with their description as its clauses. An episode at the start is cut off first and comes back
 * in some of the orders. Then the forms are tried in turn: somebody to be included, a relative, a
 * person merely mentioned, and last an adding verb with a count and perhaps a host. Doubtful cases
 * are settled by the clauses that follow, where a name, an age or 也是一个角色 shows that a person is
 * meant.
 */
import { NUMBER } from "../story/numbers";
import type { AppScript } from "./AppScript";
import { isName, isNamedKind, isSomebody } from "./readNewcomer";
import { KIND } from "./relations";
import type { Told } from "./Told";
import { isOfText } from "./traits";

const EPISODE = /^(?:在?(?:第[^，]{1,3}[集话]|前[^，]{1,2}集|最后一集)[里中]?)/;
const EAGER =
  "(?:再|多|还|也|都|就|想|得|要|该|应该|可以|需要|最好|新|是不是|感觉|觉得|好像|请|麻烦|(?:故事|剧)里面?)*";
/**
 * Holds one capturing group for the number, and ADDED contains it twice, which is why two counts
 * are read from its match. A group more in here would shift the words after it.
 */
const COUNTED = `(?:(${NUMBER}|几)?(?:[个位名只条头匹群伙]|对(?=.{0,2}(?:双胞胎|情侣|夫妻|姐妹|兄弟))))`;
const ADDED = new RegExp(
  `^(?:给|让)?(.{0,6}?)${EAGER}(?:(?:增加|添加?|加)[上入]?(?:${COUNTED}|(?![上入]))|(?:(?:安排|来|养|有|写|补|缺|少|配|找|弄|搞|差|碰[到见]|遇[到见])[上了]?|^(?!名))${COUNTED})(.+)$`,
);
/** "她弟弟也写进来", "邻居也是一个角色" */
const INCLUDED = new RegExp(
  `^(?:把|让)?(.{2,12}?)${EAGER}(?:加(?:上|进[来去]?|入)?|写进[来去]|[写算带]上|很?重要|不能少|出场|登场|出现|在里面|有戏份|有$|(?<=也)要$|来一?[个位只]|算一个|(?:是|算|当|作为)一?个?(?:角色|人物))$`,
);
const NAMED = new RegExp(`^(?:[他她它]|名字)?(?:就?叫|名叫|姓|(?:${NUMBER})[多几来]?岁)`);
/** "邻居天天来借东西" */
const DOING = new RegExp(
  `^(${KIND})((?:老|总|天天|每天|经常|在|会(?![主长])|爱|喜欢|暗恋|想|是|专门|负责|来|跟|和|对|很|特别).+)(?<!戏|镜头|场面|画面|情节|剧情)$`,
);
const RELATIVE = new RegExp(`^(.{2,4}(?:以前)?的(?:${KIND}))(.+)$`);
const IS_ONE = /^(?:也|还|就)*(?:是|算)一?个?(?:角色|人物)|[写加]进[来去]|^[叫姓]/;
const COUNT_FIRST = new RegExp(`^${COUNTED}`);

/** "加个院长，五十多岁", "她弟弟也写进来": somebody who is to join the cast. */
export function introductionIn(
  words: string,
  others: readonly string[],
  script: AppScript,
  told: Told | undefined,
): Told | undefined {
  // The clause that names them needn't come directly after this one, so three are looked at.
  const next = others.slice(0, 3).find((other) => IS_ONE.test(other) || NAMED.test(other)) ?? "";
  const [place = ""] = EPISODE.exec(words) ?? [];
  // With 林夏 as the lead, 她弟弟也写进来 becomes 林夏的弟弟也写进来, from which INCLUDED takes 林夏的弟弟.
  const order = ofCast(
    words
      .slice(place.length)
      .replace(/^[^，]{1,5}的(?=有)/, "")
      .replace(/俩(?=[^，]{2})/, "两个"),
    script,
  );
  const isCast = (who: string) => script.characters.some(({ name }) => name === who);
  const [, included = ""] = INCLUDED.exec(order) ?? [];
  if (included && !isCast(included) && isSomebody(included))
    return { before: `${place}加一个`, clauses: [included] };
  // "陈爷爷的儿子在国外，也算一个角色"
  const [, relative = "", known = ""] = RELATIVE.exec(order) ?? [];
  if ((known.startsWith("叫") || (known && IS_ONE.test(next))) && !isCast(relative))
    return { before: "加一个", clauses: [relative, known] };

  // "太医院的老太医，胡子特别长"
  if (
    !told &&
    !place &&
    !ADDED.test(order) &&
    (/^[^，]{2,8}的.{2,4}$/.test(order) || isNamedKind(order)) &&
    others[0] &&
    (isSomebody(order) || others[0].startsWith("叫")) &&
    !isOfText(order)
  )
    return { before: "加一个", clauses: [order] };

  const [, before = "", some, many, who = ""] = ADDED.exec(order) ?? [];
  // "米粒有八个兄弟姐妹" brings nobody in.
  const isCrowd = before && /[有养]了?[^一两][个只]/.test(order);
  const owner = script.characters.find(({ name }) => name && before.startsWith(name))?.name;
  // Somebody of the cast comes first. Otherwise a place such as 店里 is dropped, as nobody can be
  // given a friend there, and 他们 becomes 大家.
  const host = (owner ?? before.replace(/^.*[里中上下边旁]$/, "")).replace(
    /^[他她]们(?:[俩两]?个?|家里?)$/,
    "大家",
  );
  // "元宝，一只会说话的猫" is one.
  if (told?.before.startsWith("把") && order.startsWith("有") && !NAMED.test(next))
    return undefined;
  // "两个人在屋顶看星星"
  if (
    !who ||
    /^(?:[叫是]|人(?!物|$))|[名号]$/.test(who) ||
    isCrowd ||
    isCast(who) ||
    (told && COUNT_FIRST.test(order))
  )
    return undefined;
  // Words before the verb that are neither 大家, nor of the cast, nor a name show that the clause
  // tells of something else.
  if (host && host !== "大家" && !isCast(host) && !isName(host)) return undefined;
  const [, kind, deed] = (!place && DOING.exec(who)) || [];
  if (kind && deed) return { before: `${host && `给${host}`}加一个`, clauses: [kind, deed] };
  // Whoever isn't plainly a person needs a name or an age in a following clause, and fewer than 8
  // characters.
  if (!isSomebody(who) && who !== "我" && !(NAMED.test(next) && who.length < 8)) return undefined;
  // 来对双胞胎 has no number, so the pair itself makes it 两; without either it is 一.
  return {
    before: `${place}${host && `给${host}`}加${some ?? many ?? (/[来加]一?对/.test(order) ? "两" : "一")}个`,
    clauses: [who === "我" ? "角色" : who, ...(/一[群伙]/.test(order) ? [`叫${who}们`] : [])],
  };
}

/** "她弟弟": the lead's, where nobody else was named. */
const ofCast = (who: string, { characters: [lead] }: AppScript) =>
  who.replace(/^[他她](?!们)的?/, lead?.name ? `${lead.name}的` : "");
