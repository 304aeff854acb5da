import { NATURES } from "../changes/changeNature";
import { isSomebody } from "../people/readNewcomer";
import { KIND } from "../people/relations";
import { isOfText, isSureTrait, isTrait } from "../people/traits";
import { readTalk } from "../talk/smallTalk";
import { isOfCast } from "./introductionIn";
import { type Clause, described, isNewcomer, type Portrait } from "./Portrait";

const MUCH = "(?:要|应该|得|可以|再|更|变得?|稍微|改得?|写得|改成|写成)*";
/** Patterns that capture a trait: "强势" in "要更强势", "搞笑" in "再搞笑一点", "胆子大" in "胆子大一点". */
const MORE = [
  `${MUCH}(${NATURES})(?:一?[点些]儿?)?的?`,
  `(?:的?(?:性格|脾气|性子)(?:我?(?:想要?|希望))?${MUCH}|(?:再|更|写得|改得|变得)+)([^，多少点些]{1,4}?)一(?:[点些]儿?|点点)的?`,
  "(?:应该|要|得|可以)(?:再|更)([^，多少]{2,4})",
  "((?:胆子|话|个子|嗓门|心|嘴)[^，]{1,2}?)一?[点些]",
].map((more) => new RegExp(`^${more}$`));
/** Matches "给沈一取个小名叫一一", and captures the person, the sort of name and the name. */
const NICKNAMED =
  /^给(.{1,4}?)[取起加]?一?[个句](小名|外号|绰号|昵称|英文名|口头禅|(?:老|坏|小)?毛病|[缺弱优]点|爱好|习惯|怪癖|特长|心病|[^，]{0,3}名字)(?:叫|是|[：:])?(.*)$/;
const NOT_CALLED = /^(?:不要?|别)再?叫(?!醒)/;
/** Matches "的年龄改大一点". */
const ANNOUNCED = /^的?(?:年龄|岁数|年纪)[^，\d]*$|^不姓|太[大小老](?:年轻)?了$/;
const THE_TWO =
  /^(?:(?:他|她)们?[俩两]个?人?|[他她]们|两个主角|主角[俩两]个?)(?!不是)(?=[^，]*(?:是|一见钟情|从小|以前|其实|互相|感情))/;

const TOO_MUCH = /^(?:的?(?:性格|脾气|性子|话))?[^的]*(?:太|不够|有点)/;

/** Matches "从邻居改成" in "从邻居改成周敏的前夫". */
const NOW = new RegExp(
  `^(?:的(?:职业|工作|身份)[换改]成|(?:从[^，]+)?(?:改[成为]|换成|变成)(?=[男女][的人性生孩]|一?[个位名](?!${KIND}$)|上[^，]+|.*(?:${KIND})$))`,
);
/** Matches "把" in "把周屿改成医生", and "让" in "让唐豆调皮一点". */
const REQUESTED =
  /^把(?=[^，的]{2,4}(?:的?(?:年龄|岁数|年纪|职业|工作|身份)|从[^，]+改成|[换改变]成|[写改]得[^，]{2,4}一?[点些]$))|^让(?=[^，]{1,5}(?:当|做|变成|成为)|[^，]{3,9}[点些]$)/;

/** Finds a wished trait, such as "稳重" in "改得稳重一点". */
export function natureIn(words: string): string | undefined {
  const told = words.replace(/^让[他她它]?/, "更");
  const [, nature] = MORE.map((more) => more.exec(told)).find(Boolean) ?? [];
  return nature && !isOfText(nature) ? nature : undefined;
}

/** Whether the clause goes on about a newcomer: "林夏的妹妹林秋" after "加个角色". */
const isOfNewcomer = ({ words, told, script }: Clause) =>
  isNewcomer(told) &&
  (/的$|^另?外?一[个位只]/.test(words) || (isSomebody(words) && !isOfCast(words, script)));

/** Reads what one of the cast is like, or is to be: "周桂兰七十二岁了". */
export function descriptionIn(clause: Clause): Portrait | undefined {
  const { words, next, script, isOfScene } = clause;
  if (isOfScene || isOfNewcomer(clause)) return undefined;
  const names = script.characters.flatMap(({ name }) => name || []);
  const said = words.replace(REQUESTED, "").replace(THE_TWO, `${names[0]}和${names[1]}`);
  const [, owner = "", sort = "", short = ""] = NICKNAMED.exec(said) ?? [];
  if (names.includes(owner)) return described(owner, ...nicknameIn(sort, short));
  const who = names.find((name) => said.startsWith(name));
  if (!who) return undefined;

  const told = said.slice(who.length).replace(NOW, "是");
  if (isAnnounced(told, next[0])) return described(who);
  const nature = natureIn(words.startsWith("让") ? `更${told}` : told);
  if (nature) return described(who, nature);
  return isTrait(told) && !isPraise(said, told)
    ? described(who, told.replace(/^的/, ""))
    : undefined;
}

/** What a nickname or a habit adds to the description: "小名叫一一", "一着急就结巴". */
const nicknameIn = (sort: string, said: string): readonly string[] =>
  (/[名号]$/.test(sort) ? [sort + (said && `叫${said}`)] : [said]).filter(Boolean);

function isAnnounced(told: string, next = ""): boolean {
  if (NOT_CALLED.test(told)) return true;
  if (ANNOUNCED.test(told)) return !isSureTrait(told) && isSureTrait(next);
  const isInstead = natureIn(`更${next}`) ?? (/^(?:别|不要)/.test(next) && isSureTrait(next));
  return Boolean(isInstead) && TOO_MUCH.test(told);
}

const isPraise = (said: string, told: string) =>
  !isSureTrait(told) && !/要|应该|^[和跟与]/.test(told) && readTalk(said, true) !== undefined;
