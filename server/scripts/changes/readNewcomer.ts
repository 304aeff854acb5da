/*
 * Reads a wish for a new person into a name, a part, what sets the part apart, and the rest. The
 * name after a word like "叫" is cut out first; what remains is split into clauses, and each is
 * matched against patterns for kinds, relatives and names. The clause with the most telling part
 * then supplies part and nature, while the others are boiled down to what else is told. The small
 * tests exported beside it use the same patterns.
 */
import { SURNAME } from "../story/surnames";
import { NATURES } from "./changeNature";
import { KIND, RELATION } from "./relations";
import { isTitled } from "./titled";

/** Somebody who is to join the cast. */
export interface Newcomer {
  /**
   * Empty where the wish gives no name.
   */
  readonly name: string;
  /** "妹妹", "女记者" */
  readonly part: string;
  /** "林夏" of "林夏的妹妹", "神秘" of "神秘的女记者" */
  readonly nature: string;
  /** What else is said of them. */
  readonly told: string;
}

const FAMILIAR_NAME = "(?!阿姨|老[人师板奶爷太头大]|小[孩伙弟])[老小阿]\\p{Script=Han}";
/** "戴眼镜" is what somebody does. */
const NAME = `(?:(?!戴[眼墨帽口耳着老])${SURNAME}(?:(?![的了来去在到])\\p{Script=Han}){1,2}|${FAMILIAR_NAME})`;
const NAME_ALONE = new RegExp(`^${NAME}$`, "u");
/** "温岚是林夏的妈妈" */
const INTRODUCED = new RegExp(`(?<=^|[，：:])(${NAME})是`, "gu");
/** "开出租的老赵" */
const KNOWN_FOR = new RegExp(`^.{1,12}的(${FAMILIAR_NAME})$`, "u");
/** "叫苏晴(的女记者)" */
const CALLED =
  /，?(?:[他她它]|名字)?(?:应该|要|也)?(?:就?叫做?|名叫|取名叫?)(?!大家|[你我他她])[“《]?([\p{Script=Han}A-Za-z]{1,6}?)[”》]?(?:的(?=\p{Script=Han})|(?=[，（）]|$))/u;
/** "女记者苏晴", "戏班班主", "是(周屿的)弟弟" */
const PERSON = new RegExp(
  `^(?:[他她它]?是)?(?:一?[个位名只])?(?:(.{1,12}(?=的)|${NAME}(?=.{2}))的?)?(?:新(?![娘郎]))?(?:(${KIND})(${NAME}|(?!${RELATION})(\\p{Script=Han})\\4)?|(${RELATION})(\\p{Script=Han}{2}))$`,
  "u",
);
/** "神秘人物" */
const NATURE = /^(?:神秘|年轻|善良|可爱|搞笑|漂亮|聪明|厉害)(?!的|人$|人，)/;
/**
 * A first clause that is no known kind still passes as a part if it is shorter than this, so six
 * characters at most.
 */
const LONGEST_PART = 7;
const CALLED_ALONE = new RegExp(`^(?!${NATURES}|[很爱会是不有没])\\p{Script=Han}{2,3}$`, "u");
const NICKNAME = /^(?:外号|绰号|小名|人称)/;
const ANYBODY = /^(?:角色|人物|[男女]的|人|我)$/;
const RELATIVE = new RegExp(`^(?:${RELATION})$`);

export const isName = (text: string): boolean => NAME_ALONE.test(text);
/**
 * Text of one character, or none, counts as well.
 */
export const isAdjective = (text: string): boolean => NATURE.test(text) || text.length < 2;
/** "太医沈归" */
export function isNamedKind(text: string): boolean {
  const { nature, part, name } = readClause(text);
  return Boolean(!nature && part && name && name !== text) && !/[姓叫是]/.test(text);
}
export function isSomebody(text: string): boolean {
  const { part, name } = readClause(text.replace(CALLED, "").replace(NATURE, "$&的"));
  return Boolean(part || name);
}
export const isRelative = (part: string): boolean => RELATIVE.test(part);

/** Reads "女记者，叫苏晴，天天迟到" and "角色，林夏的妹妹林秋"; nothing where no person is meant. */
export function readNewcomer(wish: string): Newcomer | undefined {
  // Has to be read before the same pattern is cut from the wish: "女记者，叫苏晴，天天迟到" leaves "女记者，天天迟到".
  const [, called] = CALLED.exec(wish) ?? [];
  const clauses = wish
    .replace(CALLED, "")
    .replace(NATURE, "$&的")
    .replace(INTRODUCED, "$1，")
    .split(/[，：:（）]/)
    .filter(Boolean)
    .map(readClause);
  const [first] = clauses;
  if (!first) return undefined;
  // "角色，元宝，一只会说话的猫"
  const [, second] = clauses;
  // "元宝" was read as a habit; it moves to the name, and habit and clause are emptied so that it
  // isn't told a second time.
  if (ANYBODY.test(first.part) && second && !called && CALLED_ALONE.test(second.habit))
    Object.assign(second, { name: second.habit, habit: "", clause: "" });
  // "小太监，叫福安": whoever gets a name is a person, whatever else.
  if (!first.part && first.habit.length < LONGEST_PART)
    Object.assign(first, { part: first.habit, habit: "" });
  // "隔壁卖豆浆的老赵"
  if (!first.part && first.name) Object.assign(first, { part: "人物" });
  if (!first.part) return undefined;

  if (first.part === "人") first.part = "人物";
  // A relative beats other kinds, and a kind beats words like "角色" that fit anybody: in
  // "角色，林夏的妹妹林秋" the sister decides.
  const who =
    clauses.find(({ part }) => isRelative(part)) ??
    clauses.find(({ part }) => part && !ANYBODY.test(part)) ??
    first;
  const others = clauses.filter((clause) => clause !== who).map(describe);
  // A name given with "叫" goes before one found within a clause.
  return {
    name: called ?? clauses.find(({ name }) => name)?.name ?? "",
    part: who.part,
    nature: who.nature,
    told: others.filter(Boolean).join("，"),
  };
}

function readClause(clause: string) {
  // "外号龙王爷"
  if (NICKNAME.test(clause))
    return { nature: "", part: "", name: undefined, habit: clause, clause };
  // The gap skips the group that holds the first character of a doubled name such as "圆圆", which
  // the pattern needs only to compare the second with it.
  const [, nature = "", kind, called, , relative, given] = PERSON.exec(clause) ?? [];
  const [part = "", name] = kind
    ? [kind, called ?? (isTitled(kind) ? kind : undefined)]
    : [relative, given];
  // A title with a surname serves as both: if "钱院长" is titled, it is the name, and the part is
  // "院长" without its first character.
  if (part) return { nature, part: isTitled(part) ? part.slice(1) : part, name, habit: "", clause };
  const [, known] = KNOWN_FOR.exec(clause) ?? [];
  // "姓钱" leaves an empty habit here, so it can't be taken for a part.
  return isName(clause)
    ? { nature, part, name: clause, habit: "", clause }
    : { nature, part, name: known, habit: clause.replace(/^[他她它]?是|^姓.$/, ""), clause };
}

/**
 * Without a name, the pattern for empty text stands in and changes nothing. A habit "个男的" loses
 * its "个" and ends as "男性".
 */
const describe = ({ name, habit, clause }: ReturnType<typeof readClause>): string =>
  (habit || clause)
    .replace(name || /^$/, "")
    .replace(ANYBODY, "")
    .replace(/^姓.$|^[他她它]?是?(?:一?(?:[位名只]|个(?!子)))?/, "")
    .replace(/^([男女])的$/, "$1性");
