/*
 * Reads a clause that says what somebody is like and turns it into a Told: the beginning of an
 * order, and the clauses that complete it. descriptionIn is for people of the cast, strangerIn for
 * those who aren't in it yet, and both use natureIn to get the bare trait out of a wish for more
 * of it. Undefined means that nobody is described. An empty list of clauses means that somebody
 * is, but that the clauses after this one say how.
 */
import { readTalk } from "../talk/readTalk";
import type { AppScript } from "./AppScript";
import { NATURES } from "./changeNature";
import { KIND } from "./relations";
import type { Told } from "./Told";
import { PART_OF_STORY } from "./partOfStory";
import { isOfText, isSureTrait, isTrait } from "./traits";

/**
 * The name is matched as short as possible and ends where a describing word begins: 老人叫陈爷爷 gives
 * 老人 and 叫陈爷爷. The words ruled out at the start would otherwise pass for names.
 */
const STRANGER = new RegExp(
  `^(?![个我你您这那把让给将]|前面|刚才|之前|如果|因为|名字|.{1,2}[都也就还又才])((?:[^，的是我]{1,6}的)?(?:${KIND})|\\p{Script=Han}{2,3}?)((?:太|不够|有点|应该|其实|以前|现在|就|也|再|改成|很|特别|经常|总(?!叫)|老|天天|每天|戴|长[得着]|不|是|叫|姓|有|住|会|想|爱|怕|\\d|[一二三四五六七八九]?十).+)$`,
  "u",
);
/** "班主任年轻漂亮，姓林" */
const NAMED_LATER = new RegExp(`^((?:[^，的是我]{1,6}的)?(?:${KIND}))(.{0,8})$`);
/** "程序员小军头发快没了" */
const WITH_JOB = new RegExp(`^((?:${KIND})[老小阿大]\\p{Script=Han})(.{2,})$`, "u");
/** "饭馆叫悦来" names nobody. */
const PLACE = /[店馆楼院村镇城街校司厂吧歌剧片书船车]$/;
const IS_KIND = new RegExp(`(?:^|的)(?:${KIND})$`);
/**
 * May also match nothing, so that a bare trait fits as well as one with 要更 before it.
 */
const MUCH = "(?:要|应该|得|可以|再|更|变得?|稍微|改得?|写得|改成|写成)*";
/** "要更强势", "的性格我想要泼辣一点的", "再搞笑一点", "胆子大一点" */
const MORE = [
  `${MUCH}(${NATURES})(?:一?[点些]儿?)?的?`,
  `(?:的?(?:性格|脾气|性子)(?:我?(?:想要?|希望))?${MUCH}|(?:再|更|写得|改得|变得)+)([^，多少点些]{1,4}?)(?:一?[点些]儿?|一点点)的?`,
  "(?:应该|要|得|可以)(?:再|更)([^，多少]{2,4})",
  "((?:胆子|话|个子|嗓门|心|嘴)[^，]{1,2}?)一?[点些]",
].map((more) => new RegExp(`^${more}$`));
/** "给沈一取个小名，叫一一" */
const NICKNAMED =
  /^给(.{1,4}?)[取起加]?一?[个句](小名|外号|绰号|昵称|英文名|口头禅|(?:老|坏|小)?毛病|[缺弱优]点|爱好|习惯|怪癖|特长|心病|[^，]{0,3}名字)(?:叫|是|[：:])?(.*)$/;
/** "老赵别叫老赵了，叫老孙" */
const NOT_CALLED = /^(?:不要?|别)再?叫(?!醒)/;
/** "周桂兰的年龄改大一点，七十岁" */
const ANNOUNCED = /^的?(?:年龄|岁数|年纪)[^，\d]*$|^不姓|太[大小老](?:年轻)?了$/;
/** "一个叫王鹏，另一个叫刘洋" */
const ONE = /^(?:[^加来有养]{0,4}?(?:另外?)?一[个位只条]|[大小老][狗猫熊兔鼠])(?=叫|是)/;
const THE_TWO =
  /^(?:(?:他|她)们?[俩两]个?人?|[他她]们|两个主角|主角[俩两]个?)(?=[^，]*(?:是|一见钟情|从小|以前|其实|互相|感情))/;

/** "从邻居改成周敏的前夫", "的职业改成医生", "改成一个卖鱼的" */
const NOW = new RegExp(
  `^(?:的(?:职业|工作|身份)[换改]成|(?:从[^，]+)?(?:改[成为]|换成|变成)(?=[男女][的人性生孩]|一?[个位名](?!${KIND}$)|上[^，]+|.*(?:${KIND})$))`,
);
/** "把周屿改成医生", "让周屿当医生", "让唐豆调皮一点" */
const ORDERED =
  /^把(?=[^，的]{2,4}(?:的?(?:年龄|岁数|年纪|职业|工作|身份)|从[^，]+改成|[换改变]成|[写改]得[^，]{2,4}一?[点些]$))|^让(?=[^，]{1,5}(?:当|做|变成|成为)|[^，]{3,9}[点些]$)/;

/** "稳重" of "改得稳重一点" */
export function natureIn(words: string): string | undefined {
  // 让他硬气一点 is read as 更硬气一点, which gives 硬气.
  const told = words.replace(/^让[他她它]?/, "更");
  const [, nature] = MORE.map((more) => more.exec(told)).find(Boolean) ?? [];
  return nature && !isOfText(nature) ? nature : undefined;
}

/** "周桂兰七十二岁了" */
export function descriptionIn(words: string, next = "", script: AppScript): Told | undefined {
  // People without a name are left out, so the first two entries are the first two who have one.
  const names = script.characters.flatMap(({ name }) => name || []);
  // In 一个叫王鹏，另一个叫刘洋 the first clause sees another such clause next and takes the first name; the
  // second sees none and takes the second name.
  const clause = words
    .replace(ORDERED, "")
    .replace(ONE, names[ONE.test(next) ? 0 : 1] ?? "")
    .replace(THE_TWO, `${names[0]}和${names[1]}`);
  const [, owner = "", sort = "", short = ""] = NICKNAMED.exec(clause) ?? [];
  // A kind of name is kept together with the name, as in 小名叫一一. Of a habit or a flaw only the
  // words that describe it are kept.
  const isName = /[名号]$/.test(sort);
  if (names.includes(owner))
    return {
      before: `把${owner}写得`,
      clauses: [
        (isName ? sort : "") + (short && /[名号]/.test(sort) ? `叫${short}` : short),
      ].filter(Boolean),
    };
  const who = names.find((name) => clause.startsWith(name));
  if (!who) return undefined;
  // A change is judged like a plain statement from here on: 改成一个卖鱼的 becomes 是一个卖鱼的.
  const told = clause.slice(who.length).replace(NOW, "是");
  const before = `把${who}写得`;
  // 别叫老赵了 says only what is to end, and 年龄改大一点 only what is to change, so the latter also needs a
  // sure trait in the next clause.
  if (NOT_CALLED.test(told) || (ANNOUNCED.test(told) && isSureTrait(next)))
    return { before, clauses: [] };
  // "小五话太密了，改得稳重一点"
  if (
    /^(?:的?(?:性格|脾气|性子|话))?[^的]*(?:太|不够|有点)/.test(told) &&
    (natureIn(`更${next}`) || (/^(?:别|不要)/.test(next) && isSureTrait(next)))
  )
    return { before, clauses: [] };
  // ORDERED has already taken 让 off the clause, so the original words are asked. With 更 in its
  // place, 调皮一点 gives 调皮.
  const nature = natureIn(words.startsWith("让") ? `更${told}` : told);
  if (nature) return { before, clauses: [nature] };
  // A remark that readTalk knows as talk is no order, unless it holds a sure trait, a 要 or 应该, or
  // begins with 和, 跟 or 与.
  const isPraise =
    !isSureTrait(told) && !/要|应该|^[和跟与]/.test(told) && readTalk(clause, true) !== undefined;
  return isTrait(told) && !isPraise ? { before, clauses: [told.replace(/^的/, "")] } : undefined;
}

/**
 * "老人叫陈爷爷": somebody of the story who isn't yet in its cast. Whoever says a name means one who is,
 * unless the same message has just spoken of them.
 */
export function strangerIn(
  words: string,
  others: readonly string[],
  before: string,
): Told | undefined {
  const [, colleague = "", habit = ""] = WITH_JOB.exec(words) ?? [];
  if (colleague && isTrait(habit)) return { before: "给大家加一个", clauses: [colleague, habit] };
  // Only the next three clauses can name this person; 叫醒 and 叫住 are deeds and name nobody.
  const isNamed = others.slice(0, 3).some((other) => /^(?:姓|叫(?!醒|住))/.test(other));
  const [, who = "", told = ""] =
    STRANGER.exec(words) ?? (isNamed ? NAMED_LATER.exec(words) : undefined) ?? [];
  const isKind =
    IS_KIND.test(who) || before.includes(who) || (told.startsWith("叫") && !PLACE.test(who));
  // "保安太怂了，让他硬气一点"
  if (isKind && /^(?:太|不够|有点)/.test(told))
    return natureIn(`更${others[0] ?? ""}`) ? { before: `把${who}写得`, clauses: [] } : undefined;
  // "皇上很年轻，才二十岁"
  const isTold =
    isSureTrait(told) ||
    (isKind && isTrait(told) && (/^(?:很|特别)/.test(told) || isSureTrait(others[0] ?? "")));
  if (
    !who ||
    isOfText(who) ||
    PART_OF_STORY.test(who) ||
    !(isNamed || isTold || (isKind && natureIn(told)))
  )
    return undefined;
  // An unknown name is taken for a person only where the message has spoken of nobody before.
  if (!isKind && before) return undefined;
  // A kind of person who is named or described joins the cast; for anyone else the order is to
  // write them differently.
  return isKind && (isNamed || isTold)
    ? { before: "给大家加一个", clauses: [who, told].filter(Boolean) }
    : { before: `把${who}写得`, clauses: [natureIn(told) ?? told] };
}
