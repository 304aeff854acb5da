import { SAID_OF_TEXT } from "../saidOfText";
import { HEROES } from "../story/premise";
import { SURNAME } from "../story/surnames";
import { PART, RELATION } from "./relations";

/** Somebody who is to join the cast. */
export interface Newcomer {
  readonly name: string;
  /** "妹妹", "女记者" */
  readonly part: string;
  /** "林夏" of "林夏的妹妹", "神秘" of "神秘的女记者" */
  readonly nature: string;
  /** What else is said of them. */
  readonly told: string;
}

const FAMILIAR_NAME = "(?!阿姨|老[人师板]|小[孩伙])[老小阿]\\p{Script=Han}";
const NAME = `(?:${SURNAME}(?:(?![的了来去在到])\\p{Script=Han}){1,2}|${FAMILIAR_NAME})`;
const NAME_ALONE = new RegExp(`^${NAME}$`, "u");
/** "温岚是林夏的妈妈" */
const INTRODUCED = new RegExp(`(?<=^|[，：:])(${NAME})是`, "gu");
/** "开出租的老赵" */
const KNOWN_FOR = new RegExp(`^.{1,12}的(${FAMILIAR_NAME})$`, "u");
/** "叫苏晴(的女记者)" */
const CALLED =
  /，?(?:[他她它]|名字)?(?:就?叫做?|名叫|取名叫?)(?!大家|[你我他她])[“《]?(\p{Script=Han}{2,4}?)[”》]?(?:的(?=\p{Script=Han})|(?=[，（）]|$))/u;
/** "女记者苏晴", "戏班班主", "是(周屿的)弟弟" */
const PERSON = new RegExp(
  `^(?:[他她它]?是)?(?:一?[个位名只])?(?:(.{1,12}(?=的)|${NAME})的?)?新?(${RELATION}|${PART}|[^的，给让和跟与在是有]{0,4}?${HEROES.source}(?:阿姨|大[叔爷妈姐])?)(${NAME})?$`,
  "u",
);
/** "神秘人物" */
const NATURE = /^(?:神秘|年轻|善良|可爱|搞笑|漂亮|聪明|厉害)(?!的|人$|人，)/;
/** "胆子特别小" */
const MANNER = /特别|非常|有点|[很太挺]/g;
const LONGEST_PART = 7;
const ANYBODY = /^(?:角色|人物)$/;
const RELATIVE = new RegExp(`^(?:${RELATION})$`);

export const isName = (text: string): boolean => NAME_ALONE.test(text);
export const isRelative = (part: string): boolean => RELATIVE.test(part);

/** Reads "女记者，叫苏晴，天天迟到" and "角色，林夏的妹妹林秋"; nothing where no person is meant. */
export function readNewcomer(wish: string): Newcomer | undefined {
  const [, called] = CALLED.exec(wish) ?? [];
  const clauses = wish
    .replace(CALLED, "")
    .replace(NATURE, "$&的")
    .replace(INTRODUCED, "$1，")
    .split(/[，：:（）]/)
    .filter(Boolean)
    .map(readClause);
  const [first] = clauses;
  if (!first || clauses.some(({ habit }) => SAID_OF_TEXT.test(habit.replace(MANNER, ""))))
    return undefined;
  // "小太监，叫福安": whoever gets a name is a person, whatever else.
  if (!first.part && called && first.habit.length < LONGEST_PART)
    Object.assign(first, { part: first.habit, habit: "" });
  if (!first.part) return undefined;

  const who =
    clauses.find(({ part }) => isRelative(part)) ??
    clauses.find(({ part }) => part && !ANYBODY.test(part)) ??
    first;
  const others = clauses.filter((clause) => clause !== who).map(describe);
  return {
    name: called ?? clauses.find(({ name }) => name)?.name ?? "",
    part: who.part,
    nature: who.nature,
    told: others.filter(Boolean).join("，"),
  };
}

function readClause(clause: string) {
  const [, nature = "", part = "", name] = PERSON.exec(clause) ?? [];
  if (part) return { nature, part, name, habit: "" };
  const [, known] = KNOWN_FOR.exec(clause) ?? [];
  return isName(clause)
    ? { nature, part, name: clause, habit: "" }
    : { nature, part, name: known, habit: clause.replace(/^[他她它]?是|^姓.$/, "") };
}

const describe = ({ nature, part, habit }: ReturnType<typeof readClause>): string =>
  habit || [nature, part.replace(ANYBODY, "")].filter(Boolean).join("的");
