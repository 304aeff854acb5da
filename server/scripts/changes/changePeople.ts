import { Refusal } from "../../Refusal";
import { HEROES } from "../story/premise";
import { SURNAME } from "../story/readWish";
import { type AppCharacter, type AppScript, reword, withCharacter } from "./AppScript";
import { replaceAll, replaceWords } from "./changeWords";
import type { Instruction } from "./Instruction";

const NAME = new RegExp(`^${SURNAME}\\p{Script=Han}{1,2}$`, "u");
const KIND = new RegExp(`(?:${HEROES.source}|[人员师生者手家警妈爸子]|卧底)$`);
const ROLE = /^(?:主角|配角|反派)$/;

const JOB = new RegExp(`[男女]?${HEROES.source}`, "g");
const NEW_JOB = new RegExp(`^[^的]{0,4}${JOB.source}$`);
const FORMER_JOB = new RegExp(`^${JOB.source}。`);

const PRONOUNS: Readonly<Record<string, readonly [RegExp, string]>> = {
  男: [/她/g, "他"],
  女: [/(?<!其)他(?!人)/g, "她"],
};
/** At the beginning of a description, where it says who somebody is. */
const GENDER = /(?<=^[^，。]*)(?<![父母子儿])[男女](?![儿友婿])/;

function personIn({ script, words, place }: Instruction, who: string): AppCharacter | undefined {
  const person = script.characters.find(({ name }) => name && name === who);
  if (person && place)
    throw new Refusal(422, `人物在每一集里都一样，不能只改${place}。要改整部剧，请说：${words}`);
  return person;
}

/** "把林夏改名为苏晴", "把主角的名字改成小雨" */
export function renamePerson(instruction: Instruction, who: string, name: string): AppScript {
  const { script } = instruction;
  const person = personIn(instruction, who);
  // Whoever got the name by hand is still called by the former one in the texts.
  if (!person && script.characters.some((each) => each.name === name))
    return replaceWords(instruction, who, name);
  if (!person?.name) throw new Refusal(422, `人物里没有“${who}”`);
  refuseTaken(script, name);
  // Somebody may be called 小雨, as the weather in "黄昏，小雨".
  return replaceAll(script, person.name, name, "timeOfDay");
}

export function refuseTaken({ characters }: AppScript, name: string): void {
  if (name && characters.some((character) => character.name === name))
    throw new Refusal(422, `剧本里已经有“${name}”了，请换一个名字`);
}

/** "把周屿改成女的" */
export function changeGender(
  instruction: Instruction,
  who: string,
  gender: string,
): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  const script = withJob(instruction.script, person, (job) => job.replace(/^[男女]/, gender));
  const told = (person.description ?? "").replace(...PRONOUNS[gender]!).replace(GENDER, gender);
  const description = GENDER.test(told) ? told : `${gender}性。${told}`;
  return withCharacter(script, person, { description });
}

/** "把林夏的职业改成记者", "周屿再温柔一点" */
export function changeTrait(
  instruction: Instruction,
  who: string,
  trait: string,
): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  const { description = "" } = person;
  if (description.split("。").includes(trait)) return instruction.script;
  if (!NEW_JOB.test(trait))
    return withCharacter(instruction.script, person, { description: `${trait}。${description}` });
  return withCharacter(
    withJob(instruction.script, person, () => trait),
    person,
    {
      description: `${trait}。${description.replace(FORMER_JOB, "")}`,
    },
  );
}

/** "把周屿改成程野", "把周屿改成医生" */
export function changePerson(
  instruction: Instruction,
  who: string,
  to: string,
): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  if (ROLE.test(to)) return withCharacter(instruction.script, person, { role: to });
  const isName = NAME.test(to);
  if (isName === KIND.test(to))
    throw new Refusal(
      422,
      `“${to}”是名字还是身份？请说：把${who}改名为${to}，或者：把${who}的身份改成${to}`,
    );
  return isName ? renamePerson(instruction, who, to) : changeTrait(instruction, who, to);
}

/** Changes what stands before somebody's name, as in "女法医林夏". */
const withJob = (script: AppScript, { name = "" }: AppCharacter, change: (job: string) => string) =>
  reword(script, (text) =>
    text.replace(JOB, (job, place: number) =>
      text.startsWith(name, place + job.length) ? change(job) : job,
    ),
  );
