/*
 * Reads a spoken description of a new character into a name, a part, a nature and the remaining
 * traits. `readNewcomer` takes out a name given with 叫, splits the rest into clauses and has
 * `readClause` sort each into person, name or habit. One clause then supplies the part and its
 * nature, and `describe` turns the others into `told`. The small predicates reuse the same
 * patterns, so a change to a pattern also changes what other modules take for a name or a person.
 */
import { NATURES } from "../changes/changeNature";
import { SURNAME } from "../story/surnames";
import { KIND, RELATION } from "./relations";
import { isTitled } from "./titled";

export interface Newcomer {
  readonly name: string;
  /** What the newcomer is, such as "妹妹" or "女记者". */
  readonly part: string;
  /** "林夏" in "林夏的妹妹", "神秘" in "神秘的女记者". */
  readonly nature: string;
  /** "天天迟到" in "女记者，叫苏晴，天天迟到". */
  readonly told: string;
}

/**
 * Patterns built from this need the "u" flag, or `\p{Script=Han}` loses its meaning.
 */
const FAMILIAR_NAME = "(?!阿姨|老[人师板奶爷太头大]|小[孩伙弟])[老小阿]\\p{Script=Han}";
/** 戴 is a surname, but "戴眼镜" means wearing glasses. */
const NAME = `(?:(?!戴[眼墨帽口耳着老])${SURNAME}(?:(?![的了来去在到])\\p{Script=Han}){1,2}|${FAMILIAR_NAME})`;
const NAME_ALONE = new RegExp(`^${NAME}$`, "u");
/** Matches "温岚是" in "温岚是林夏的妈妈", and captures the name. */
const INTRODUCED = new RegExp(`(?<=^|[，：:])(${NAME})是`, "gu");
/** Matches "开出租的老赵", and captures "老赵". */
const KNOWN_FOR = new RegExp(`^.{1,12}的(${FAMILIAR_NAME})$`, "u");
/** Matches "叫苏晴", or "叫苏晴的" in "叫苏晴的女记者", and captures the name. */
const CALLED =
  /，?(?:[他她它]|名字)?(?:应该|要|也)?(?:就?叫做?|名叫|取名叫?)(?!大家|[你我他她])[“《]?([\p{Script=Han}A-Za-z]{1,6}?)[”》]?(?:的(?=\p{Script=Han})|(?=[，（）]|$))/u;
/** Matches "女记者苏晴", "戏班班主" and "周屿的弟弟". */
const PERSON = new RegExp(
  `^(?:[他她它]?是)?(?:一?[个位名只])?(?:(.{1,12}(?=的)|${NAME}(?=.{2}))的?)?(?:新(?![娘郎]))?(?:(${KIND})(${NAME}|(?!${RELATION})(\\p{Script=Han})\\4)?|(${RELATION})(\\p{Script=Han}{2}))$`,
  "u",
);
/** Adjectives that stand before a noun without "的", as in "神秘人物". */
const NATURE = /^(?:神秘|年轻|善良|可爱|搞笑|漂亮|聪明|厉害)(?!的|人$|人，)/;
const LONGEST_PART = 7;
const NICKNAME = /^(?:外号|绰号|小名|人称)/;
const SOMEONE = "(?:角色|人物|[男女]的|人|我)";
const ANYBODY = new RegExp(`^${SOMEONE}$`);
/** Matches "角色，元宝" in "角色，元宝，一只会说话的猫". */
const NAME_AFTER = new RegExp(
  `^(${SOMEONE})，(?!(?:${KIND})(?:，|$)|${NATURES}|[很爱会是不有没])(\\p{Script=Han}{2,3})(?=，|$)`,
  "u",
);
const RELATIVE = new RegExp(`^(?:${RELATION})$`);

export const isName = (text: string): boolean => NAME_ALONE.test(text);
export const isAdjective = (text: string): boolean => NATURE.test(text) || text.length < 2;
export function isSomebody(text: string): boolean {
  const { part, name } = readClause(text.replace(CALLED, "").replace(NATURE, "$&的"));
  return Boolean(part || name);
}
export const isRelative = (part: string): boolean => RELATIVE.test(part);

/** Reads "女记者，叫苏晴，天天迟到" or "角色，林夏的妹妹林秋". */
export function readNewcomer(said: string): Newcomer | undefined {
  // A bare name is rewritten with 叫, so that "角色，元宝" is read by `CALLED` like any other name. This
  // is skipped if the wish already has a name given that way.
  const wish = CALLED.test(said) ? said : said.replace(NAME_AFTER, "$1，叫$2");
  const [, called] = CALLED.exec(wish) ?? [];
  const [first, ...others] = wish
    .replace(CALLED, "")
    .replace(NATURE, "$&的")
    .replace(INTRODUCED, "$1，")
    .split(/[，：:（）]/)
    .filter(Boolean)
    .map(readClause);
  // Only the first clause may turn a habit into a part. If taking out the name leaves nothing, as
  // with "叫苏晴" alone, there is no first clause and no newcomer.
  const person = first && asPerson(first);
  if (!person?.part) return undefined;

  const clauses = [person, ...others];
  // A relative wins over any other part, and a real part over a mere "角色". For "角色，林夏的妹妹林秋" this
  // picks the second clause: part "妹妹", nature "林夏", name "林秋", and nothing left to tell.
  const who =
    clauses.find(({ part }) => isRelative(part)) ??
    clauses.find(({ part }) => part && !ANYBODY.test(part)) ??
    person;
  return {
    name: called ?? clauses.find(({ name }) => name)?.name ?? "",
    part: who.part,
    nature: who.nature,
    told: clauses
      .filter((clause) => clause !== who)
      .map(describe)
      .filter(Boolean)
      .join("，"),
  };
}

type Clause = ReturnType<typeof readClause>;

function asPerson(first: Clause): Clause {
  const { part, name, habit } = first;
  if (part) return { ...first, part: part === "人" ? "人物" : part };
  // A habit of up to six characters can serve as the part. A longer one can't, and without a name
  // the newcomer is then dropped.
  if (habit && habit.length < LONGEST_PART) return { ...first, part: habit, habit: "" };
  return { ...first, part: name ? "人物" : "" };
}

function readClause(clause: string) {
  const plain = { nature: "", part: "", name: undefined, habit: "", clause };
  // "外号龙王爷" is a nickname, and means no 王爷.
  if (NICKNAME.test(clause)) return { ...plain, habit: clause };
  // The positions follow the groups of `PERSON`, whose `\4` matches a doubled character. A
  // capturing group added to `SURNAME`, `KIND` or `RELATION` would shift both.
  const [, nature = "", kind, called, , relative, given] = PERSON.exec(clause) ?? [];
  // A kind that is itself a surname with a title gives both fields: "王奶奶" stays whole as the name,
  // and "奶奶" is the part.
  if (kind)
    return isTitled(kind)
      ? { ...plain, nature, part: kind.slice(1), name: called ?? kind }
      : { ...plain, nature, part: kind, name: called };
  if (relative) return { ...plain, nature, part: relative, name: given };
  if (isName(clause)) return { ...plain, name: clause };
  const [, known] = KNOWN_FOR.exec(clause) ?? [];
  return { ...plain, name: known, habit: clause.replace(/^[他她它]?是|^姓.$/, "") };
}

/**
 * The name goes because it has its own field. A leading 个 is dropped as a measure word, but not in
 * "个子很高", where it belongs to the noun.
 */
const describe = ({ name, habit, clause }: Clause): string =>
  (habit || clause)
    .replace(name || /^$/, "")
    .replace(ANYBODY, "")
    .replace(/^姓.$|^[他她它]?是?(?:一?(?:[位名只]|个(?!子)))?/, "")
    .replace(/^([男女])的$/, "$1性");
