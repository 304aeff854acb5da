/*
 * Applies a free description of a person, such as 周屿是女的，叫周雨, clause by clause. `describePerson`
 * first offers a clause to `withFact`, which can change the name, gender, relation or role, or
 * drop an old trait. What is left over is tidied by `traitIn` and handed to `withNature` in one go
 * at the end. The script is threaded through the loop, so a later clause builds on the changes of
 * the earlier ones.
 */
import { RELATION } from "../people/relations";
import { NUMBER } from "../../../readNumber";
import { literal } from "../story/patternOf";
import { type AppCharacter, type AppScript, withCharacter } from "./AppScript";
import { withNature } from "./changeNature";
import { changeGender, makePerson, renamePerson } from "./changePeople";
import { changeRelation } from "./changeRelation";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

export const DESCRIPTION_FORMS: readonly Form[] = [
  [
    "把{}写得“{[^“”]+}”",
    describePerson,
    "唐豆七十二岁了，腿脚不好",
    "唐豆是林夏的表妹",
    "周屿是女的，叫周雨",
    "秦墨以前当过兵",
    "唐豆叫唐小豆",
    "周屿变成女生",
    "周屿再温柔一点",
    "让周屿当医生",
    "周屿不要叫这个了，叫沈默",
    "林夏跟唐豆是闺蜜",
  ],
];

type Fact = (instruction: Instruction, who: string, ...words: string[]) => AppScript | undefined;

/** Clauses that can change more than the description, such as the name or the gender. */
const FACTS: readonly (readonly [RegExp, Fact])[] = [
  [
    /^(?:名字)?(?:还是|就|应该|改)?(?:叫做?|改名叫?|名叫)“?([\p{Script=Han}A-Za-z]{1,6})$/u,
    renamePerson,
  ],
  [/^(?:其实)?(?:是|变成)?一?个?([男女])(?:的|人|性|生|孩子?)$/, changeGender],
  [/^[和跟与](.{2,4}?)(?:其实|原来)?是一?[对个]?(.+?)(?:关系)?$/, changeRelation],
  [
    /^[和跟与](.{2,4}?)(?:是|在)?(?:谈恋爱|相爱|一对)了?$/,
    (told, who, other = "") => changeRelation(told, who, other, "情侣"),
  ],
  [new RegExp(`^(?:其实|原来)是(.+的(?:${RELATION}))$`), makePerson],
  [/^(?:倒|才|就|应该|也)*(?:是|当|做|变成?|成为)(?:一?[个位名])?(.+)$/, makePerson],
];

/** Matches "别暗恋唐豆了" and "不是医生了", and captures the trait. */
const NO_LONGER = /^(?:别|不要|不用|不再|不)(?:再|是|当|做|那么|这么)*(.+?)了?$/;
const OTHER = new RegExp(`^(?:.{1,4}的)?(?:${RELATION}|人)(?!$)|有一?[个位只]`);
const AGE_ALONE = new RegExp(`^(${NUMBER})了?$`);
const LESS = /^(?:的?(?:性格|脾气|性子))?(?:不要|别|不能|不该)(?:那么|这么|太)/;
const IS_NOT = /^不[是姓]|^(?:不要?|别)再?叫/;
const PLAIN =
  /^(?:(?:的?(?:年龄|岁数|年纪))?(?:改[成为到]|换成|设定?[成为]))?(?:(?:也|就|应该|必须|得(?=[是有会当叫])|要|可以|最好|倒是|确实|已经|现在|今年)(?!求))*(?:是(?:一?[个位名只])?(?![^，]*的$))?|(?<=岁)了$/g;

function describePerson(instruction: Instruction, who: string, told: string) {
  // The position identifies the person, because a clause may change the name on the way. This
  // relies on changes that keep the order of the characters.
  const place = instruction.script.characters.findIndex(({ name }) => name === who);
  if (place < 0) throw new Declined(`人物里没有“${who}”`, `加一个角色，${who}，${told}`);
  // The first step keeps a comma before 叫 from splitting a name clause, and the second splits
  // after an age: 七十二岁腿脚不好 becomes 七十二岁，腿脚不好.
  const clauses = told
    .replace(/(?<=名|号)，(?=叫)/, "")
    .replace(/岁(?=[^，。了的出左多以]{2})/, "岁，")
    .split("，");
  // After "搭档是个小伙子", "叫小五" names the partner, and not the described person.
  const other = clauses.findIndex((clause) => OTHER.test(clause));
  let { script } = instruction;
  const traits: string[] = [];
  for (const [index, clause] of clauses.entries()) {
    const isOfOther = other >= 0 && index >= other;
    // The character is read again from the current script, since the object from before an earlier
    // change would be outdated.
    const changed =
      !isOfOther && withFact({ ...instruction, script }, script.characters[place]!, clause);
    if (changed) script = changed;
    else if (!IS_NOT.test(clause) || clauses.length === 1)
      traits.push(traitIn(traits.length === 0 ? clause.replace(/^(?:但是?|不过)/, "") : clause));
  }
  return traits.length > 0 ? withNature(script, script.characters[place]!, traits) : script;
}

/**
 * `PLAIN` has to go first: 今年七十二 must shrink to 七十二 before `AGE_ALONE` can add 岁. 不要那么凶 becomes
 * 没那么凶.
 */
const traitIn = (clause: string): string =>
  clause
    .replace(PLAIN, "")
    .replace(AGE_ALONE, "$1岁")
    .replace(LESS, "没那么")
    .replace(/^(?:不要|别)再?/, "不再");

function withFact(instruction: Instruction, person: AppCharacter, clause: string) {
  for (const [pattern, change] of FACTS) {
    const [found, ...words] = pattern.exec(clause) ?? [];
    const changed = found && change(instruction, person.name!, ...words);
    // A pattern can fit although its change declines, as `changeRelation` does for an unknown
    // relation, so the search goes on.
    if (changed) return changed;
  }
  const [, former] = NO_LONGER.exec(clause) ?? [];
  return former ? withoutTrait(instruction.script, person, former) : undefined;
}

function withoutTrait(script: AppScript, person: AppCharacter, trait: string) {
  const { role = "", description = "" } = person;
  // Somebody who loses the role becomes 配角 and isn't left without one.
  if (role === trait) return withCharacter(script, person, { role: "配角" });
  // The whole clause around the trait goes, and the next step merges the marks left behind:
  // 温柔，暗恋唐豆，爱笑。 becomes 温柔，爱笑。
  const left = description
    .replace(
      new RegExp(`(^|[，。])[^，。]{0,6}${literal(trait)}(?:的[^，。]{1,3})?(?=[，。])`),
      "$1",
    )
    .replace(/(^|[，。])[，。]+/g, "$1")
    .replace(/(^|。)(?:但是?|不过)/g, "$1");
  // If nothing was removed, undefined makes `describePerson` keep the clause as a trait, so 别暗恋唐豆了
  // is noted as 不再暗恋唐豆了.
  return left === description ? undefined : withCharacter(script, person, { description: left });
}
