import { PART_OF_STORY } from "../changes/partOfStory";
import { KIND } from "../people/relations";
import { isOfText, isSureTrait, isTrait } from "../people/traits";
import { natureIn } from "./descriptionIn";
import { type Clause, described, type Portrait } from "./Portrait";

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
/** "猫叫阿橘，老鼠叫米粒", but not "小名叫米粒" */
const CALLS = new RegExp(`^(?:${KIND})[叫姓]`);

const ofStory = (...clauses: string[]): Portrait => ({ before: "给大家加一个", clauses });

/**
 * "老人叫陈爷爷": somebody of the story who isn't yet in its cast. Whoever says a name means one who is,
 * unless the same message has just spoken of them.
 */
export function strangerIn({ words, former, next, told, isOfScene }: Clause): Portrait | undefined {
  // "暗恋陆鸣，陆鸣是个海归"
  const isJustNamed = former.at(-1)?.endsWith(words.slice(0, 2));
  if (isOfScene || (told && !CALLS.test(words) && !isJustNamed)) return undefined;
  const [, colleague = "", habit = ""] = WITH_JOB.exec(words) ?? [];
  if (colleague && isTrait(habit)) return ofStory(colleague, habit);

  const isNamed = next.some((other) => /^(?:姓|叫(?!醒|住))/.test(other));
  const [, who = "", said = ""] =
    STRANGER.exec(words) ?? (isNamed ? NAMED_LATER.exec(words) : undefined) ?? [];
  if (!who || isOfText(who) || PART_OF_STORY.test(who)) return undefined;
  if (isKind(who, said, former)) return kindIn(who, said, next[0], isNamed);
  const isTold = former.length === 0 && (isNamed || isSureTrait(said));
  return isTold ? described(who, natureIn(said) ?? said) : undefined;
}

/** "老人", or whatever else has just been spoken of or gets a name. */
const isKind = (who: string, said: string, former: readonly string[]) =>
  IS_KIND.test(who) ||
  former.some((clause) => clause.includes(who)) ||
  (said.startsWith("叫") && !PLACE.test(who));

function kindIn(who: string, said: string, next = "", isNamed = false): Portrait | undefined {
  // "保安太怂了，让他硬气一点"
  if (/^(?:太|不够|有点)/.test(said)) return natureIn(`更${next}`) ? described(who) : undefined;
  if (isNamed || isSureTrait(said) || isToldMore(said, next))
    return ofStory(...[who, said].filter(Boolean));
  const nature = natureIn(said);
  return nature ? described(who, nature) : undefined;
}

/** "皇上很年轻，才二十岁" */
const isToldMore = (said: string, next: string) =>
  isTrait(said) && (/^(?:很|特别)/.test(said) || isSureTrait(next));
