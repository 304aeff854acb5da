/*
 * Stores a relation between two people that a request names, as in 把林夏和周屿改成情侣. The captured words
 * reach `changeRelation`, which settles who is described relative to whom and which word fits, and
 * `withRelation` then writes the result to one character.
 */
import { Refusal } from "../../../Refusal";
import { genderOf } from "../people/genderOf";
import { PAIRS, RELATION } from "../people/relations";
import { type AppCharacter, type AppScript, withCharacter } from "./AppScript";
import type { Form } from "./Form";
import { type Instruction, personIn } from "./Instruction";

const BETWEEN = [...Object.keys(PAIRS), RELATION].join("|");

const BETWEEN_ALONE = new RegExp(`^(?:${BETWEEN})$`);
/** Relations for somebody whose gender is unknown. */
const NEUTRAL: Readonly<Record<string, string>> = { 情侣: "恋人", 恋人: "恋人", 夫妻: "爱人" };

export const RELATION_FORMS: readonly Form[] = [
  [
    `把{}[和跟与]{}(的?关系)?(改成|变?成为?|是)一?[对个]?{${BETWEEN}}(关系)?`,
    changeRelation,
    "把林夏和周屿改成情侣",
  ],
];

export function changeRelation(
  instruction: Instruction,
  one: string,
  other: string,
  relation: string,
): AppScript | undefined {
  // describePerson.ts passes in whatever text follows 是, so anything that isn't exactly one known
  // relation is turned down here.
  if (!BETWEEN_ALONE.test(relation)) return undefined;
  const people = [personIn(instruction, one), personIn(instruction, other)];
  // Leads come first, and the stable sort otherwise keeps the order of the sentence. Sorting moves
  // an undefined person to the end, where the next check catches it.
  const [host, person] = people.toSorted((a, b) => Number(isLead(b)) - Number(isLead(a)));
  if (!host || !person) return undefined;
  const gender = genderOf(person);
  // Paired words depend on the gender of `person`: 夫妻 becomes 爱人 while it is unknown, and a pair
  // without a neutral word is refused with a question.
  const called = PAIRS[relation]
    ? gender
      ? PAIRS[relation][gender]
      : NEUTRAL[relation]
    : relation;
  if (!called) throw new Refusal(422, `${person.name}是男是女？请说：把${person.name}改成女的`);
  return withRelation(instruction.script, person, `${host.name}的${called}`);
}

const isLead = (person?: AppCharacter) => Boolean(person?.role?.includes("主"));

/** Gives a character a relation, such as "林夏的妹妹". */
export function withRelation(script: AppScript, person: AppCharacter, relation: string): AppScript {
  // A lead keeps the role, because `isLead` reads it, and gets the relation in front of the
  // description.
  const { description = "" } = person;
  return withCharacter(
    script,
    person,
    isLead(person) ? { description: `${relation}。${description}` } : { role: relation },
  );
}
