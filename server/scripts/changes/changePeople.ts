/*
 * Changes who somebody is: name, gender, job, role, relation or hidden side. makePerson sorts a
 * word into one of these and hands it on, and changePerson refuses with a question when the person
 * is known but the word is unclear. A name is replaced across the script, because the texts
 * mention it, while a job changes where it stands directly before the name and at the start of the
 * description. Where a change doesn't apply, the result is undefined or a Refusal is thrown.
 */
import { Refusal } from "../../Refusal";
import { HEROES } from "../story/premise";
import { SURNAME } from "../story/readWish";
import { TALES } from "../story/tales";
import { type AppCharacter, type AppScript, reword, withCharacter } from "./AppScript";
import { replaceAll, replaceWords } from "./changeWords";
import { withRelation } from "./changeRelation";
import { genderOf } from "./genderOf";
import type { Instruction } from "./Instruction";
import { personIn } from "./personIn";
import { RELATION } from "./relations";

const NAME = new RegExp(`^${SURNAME}\\p{Script=Han}{1,2}$`, "u");
/** "江晚的妹妹" */
const RELATIVE = new RegExp(`^(.+)的(?:亲?${RELATION})$`);
/** What people add to somebody, as their description then says it. */
const DEPTHS: Readonly<Record<string, string>> = {
  苦衷: "走到这一步有说不出口的苦衷：为了护住最重要的人",
  秘密: "心里藏着一个秘密，连最亲近的人也没有听过",
  弱点: "看上去无所畏惧，其实最怕被人丢下",
  优点: "答应过的事，再难也会做到",
  缺点: "一着急就听不进别人的话",
  过去: "很久以前失去过一个家，从此不再提起",
};
const KIND = new RegExp(`(?:${HEROES.source}|[人员师生者手家警妈爸子]|卧底)$`);
const ROLE = /^(?:主角|配角|反派|[好坏]人|[男女][一二三四]号?)$/;

/**
 * The global flag is meant for replace. Calling test or exec on this pattern would carry lastIndex
 * from one text to the next, so the two patterns below take its source alone.
 */
const JOB = new RegExp(`[男女]?${HEROES.source}`, "g");
const NEW_JOB = new RegExp(`^[^的]{0,4}${JOB.source}$`);
const FORMER_JOB = new RegExp(`^${JOB.source}。`);

/**
 * For 女 the lookarounds leave 其他 and 他人 as they are, since no person is meant there.
 */
const PRONOUNS: Readonly<Record<string, readonly [RegExp, string]>> = {
  男: [/她/g, "他"],
  女: [/(?<!其)他(?!人)/g, "她"],
};
/** At the beginning of a description, where it says who somebody is. */
const GENDER = /(?<=^[^，。]*)(?<![父母子儿])[男女](?![儿友婿])/;

/** "把林夏改名为苏晴", "把主角的名字改成小雨" */
export function renamePerson(instruction: Instruction, who: string, name: string): AppScript {
  const { script } = instruction;
  const person = personIn(instruction, who);
  // Whoever got the name by hand is still called by the former one in the texts.
  if (!person && script.characters.some((each) => each.name === name))
    return replaceWords(instruction, who, name);
  // Unlike its neighbours, this throws for an unknown person instead of returning undefined, so
  // callers that need undefined must look the person up first, as reinventName does.
  if (!person?.name) throw new Refusal(422, `人物里没有“${who}”`);
  // Has to happen before the replacement: once two people share a name in the texts, nothing tells
  // them apart.
  refuseTaken(script, name);
  // Somebody may be called 小雨, as the weather in "黄昏，小雨".
  return replaceAll(script, person.name, name, "timeOfDay");
}

/** "秦墨这个名字不好听，换一个" */
export function reinventName(instruction: Instruction, who: string): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  // Searching the whole script as text also rules out names that are merely mentioned in a line or
  // a description, and the present name with them.
  const text = JSON.stringify(instruction.script);
  const gender = genderOf(person);
  // Takes the first unused name from the tales' casts. The gender has to agree if it is known;
  // otherwise any unused name will do.
  const name = TALES.flatMap(({ cast }) => cast.flatMap(({ names }) => names)).find(
    (each) => !text.includes(each) && (!gender || genderOf({ name: each }) === gender),
  );
  return name ? renamePerson(instruction, who, name) : undefined;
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
  // Touches jobs that begin with 男 or 女 and stand right before the name, so "女法医林夏" becomes
  // "男法医林夏"; a job without such a mark stays.
  const script = withJob(instruction.script, person, (job) => job.replace(/^[男女]/, gender));
  // The gender must be 男 or 女, the only keys PRONOUNS has. Every pronoun in the description is
  // exchanged, but just the first gender word in its opening clause.
  const told = (person.description ?? "").replace(...PRONOUNS[gender]!).replace(GENDER, gender);
  // Where the opening clause names no gender, it is put in front: "他会弹琴。" changed to 女 becomes
  // "女性。她会弹琴。"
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
  // Compares whole sentences, so a trait that is already there isn't added again, while one that
  // is merely part of a longer sentence is.
  if (description.split("。").includes(trait)) return instruction.script;
  // Anything that isn't a job is put before the description, and nothing is taken away.
  if (!NEW_JOB.test(trait))
    return withCharacter(instruction.script, person, { description: `${trait}。${description}` });
  // A new job replaces the former one, both before the name in the texts and at the start of the
  // description, so that nobody has two. If HEROES knows both jobs, "医生。爱笑。" with 记者 becomes
  // "记者。爱笑。"
  return withCharacter(
    withJob(instruction.script, person, () => trait),
    person,
    {
      description: `${trait}。${description.replace(FORMER_JOB, "")}`,
    },
  );
}

/** "给秦墨加点苦衷" */
export function deepenPerson(
  instruction: Instruction,
  who: string,
  depth: string,
): AppScript | undefined {
  const person = personIn(instruction, who);
  // A word that isn't a key of DEPTHS gives undefined. The fixed sentence is also what shows,
  // below, that it was added before.
  const words = DEPTHS[depth];
  if (!person || !words) return undefined;
  const { description = "" } = person;
  return description.includes(words)
    ? instruction.script
    : withCharacter(instruction.script, person, { description: `${description}${words}。` });
}

/** "把周屿改成程野", "把周屿改成医生", "阿满改成江晚的妹妹" */
export function changePerson(
  instruction: Instruction,
  who: string,
  to: string,
): AppScript | undefined {
  const changed = makePerson(instruction, who, to);
  // makePerson also gives undefined for an unknown person, so the person is looked up again: the
  // question about name or job makes sense only for somebody who exists.
  if (!changed && personIn(instruction, who))
    throw new Refusal(
      422,
      `“${to}”是名字还是身份？请说：把${who}改名为${to}，或者：把${who}的身份改成${to}`,
    );
  return changed;
}

/** "让周屿当医生", "反派叫秦川": as long as it can be nothing else, such as "让周屿当众道歉". */
export function makePerson(
  instruction: Instruction,
  who: string,
  to: string,
): AppScript | undefined {
  const { characters } = instruction.script;
  const [, relative] = RELATIVE.exec(to) ?? [];
  // "江晚的妹妹" is a relation only if 江晚 is in the script and isn't the person being changed.
  const isRelative = characters.some(({ name }) => name !== who && name === relative);
  const [isName, isKind, isRole] = [NAME, KIND, ROLE].map((words) => words.test(to));
  // A word must look like a name or like a job, but not both: one that fits both patterns or
  // neither is left undecided. Relations and roles are exempt, and are also handled first below.
  const person = isRelative || isRole || isName !== isKind ? personIn(instruction, who) : undefined;
  if (!person) return undefined;
  if (isRelative) return withRelation(instruction.script, person, to);
  if (isRole) return withCharacter(instruction.script, person, { role: to });
  return isName ? renamePerson(instruction, who, to) : changeTrait(instruction, who, to);
}

/** Changes what stands before somebody's name, as in "女法医林夏". */
const withJob = (script: AppScript, { name = "" }: AppCharacter, change: (job: string) => string) =>
  reword(script, (text) =>
    text.replace(JOB, (job, place: number) =>
      text.startsWith(name, place + job.length) ? change(job) : job,
    ),
  );
