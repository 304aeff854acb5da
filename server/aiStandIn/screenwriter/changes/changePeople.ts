/*
 * Changes who a character is: name, gender, occupation, role or inner depth. The open wording
 * "把周屿改成程野" goes through makePerson, which decides whether the new words are a name, a relative, a
 * role or a kind, and passes them to the fitting change. If they stay ambiguous, changePerson asks
 * the user instead of guessing. Names and occupations also occur in the story's texts, so these
 * are reworded throughout the script, while the other changes touch the character's own entry.
 * Most handlers look up the person first and return undefined if there is none.
 */
import { Refusal } from "../../../Refusal";
import { type Gender, genderOf } from "../people/genderOf";
import { isName } from "../people/readNewcomer";
import { ANIMAL, KIND, RELATION } from "../people/relations";
import { isTitled } from "../people/titled";
import { literal } from "../story/patternOf";
import { HEROES } from "../story/premise";
import { SURNAME } from "../story/surnames";
import { type Plot, taleOf, TALES } from "../story/tales";
import { type AppCharacter, type AppScript, reword, withCharacter } from "./AppScript";
import { withNature } from "./changeNature";
import { withRelation } from "./changeRelation";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import { type Instruction, PART_OF_STORY, personIn } from "./Instruction";
import { replaceAll, replaceWords } from "./replaceWords";

export const PEOPLE_FORMS: readonly Form[] = [
  ["把{}(这?个?的?名字(改成|改?叫|改名为)|改名为){新}", renamePerson, "把林夏改名为苏晴"],
  [
    "把{}(这个?)?的?(名字另取(一个)?([^“《，]{1,6}的)?|另取(一个)?((?![成为到叫名])[^“《，]{1,6}的|新)?(名字)?)",
    reinventName,
    "秦墨这个名字不好听，换一个",
  ],
  [
    "把{}(再|多)*(加|有)上?(一个|一点)?{苦衷|秘密|弱点|优点|缺点|过去|成长}",
    deepenPerson,
    "给秦墨加点苦衷",
  ],
  ["把{}改成(?!一?[个位名]){新}", changePerson, "把周屿改成程野"],
];

const NAME = new RegExp(`^${SURNAME}\\p{Script=Han}{1,2}$`, "u");
const namesIn = ({ cast }: Plot) => cast.flatMap(({ names }) => names);
/**
 * These names are recognized even if they don't have the shape that NAME requires.
 */
const OWN_NAMES = TALES.flatMap(namesIn);
/** Matches "江晚的妹妹", and captures "江晚". */
const RELATIVE = new RegExp(`^(.+)的(?:老?${RELATION})$`);
const DEPTHS: Readonly<Record<string, string>> = {
  苦衷: "走到这一步有说不出口的苦衷：为了护住最重要的人",
  秘密: "心里藏着一个秘密，连最亲近的人也没有听过",
  弱点: "看上去无所畏惧，其实最怕被人丢下",
  优点: "答应过的事，再难也会做到",
  缺点: "一着急就听不进别人的话",
  成长: "跌倒过几次以后，学会了把心里的话说出口",
  过去: "很久以前失去过一个家，从此不再提起",
};
/** Matches familiar names, such as "彪哥". */
const FAMILIAR = /^[^大小表堂师帅][哥姐叔姨婶嫂]$/;
const IS_KIND = new RegExp(`^(?:${KIND})$`);
const ROLE = /^(?:主角|配角|反派|[男女][一二三四]号?)$/;

/**
 * The g flag serves the replacement in withJob. NEW_JOB and FORMER_JOB take only the source, so
 * they carry no position from one test to the next.
 */
const JOB = new RegExp(`[男女]?${HEROES.source}`, "g");
/**
 * Accepts up to four characters before an occupation, but no "的".
 */
const NEW_JOB = new RegExp(`^[^的]{0,4}${JOB.source}$`);
const FORMER_JOB = new RegExp(`^${JOB.source}。`);

/**
 * The pattern for "他" spares "其他" and "他人", which refer to nobody in particular.
 */
const PRONOUNS: Readonly<Record<string, readonly [RegExp, string]>> = {
  男: [/她/g, "他"],
  女: [/(?<!其)他(?!人)/g, "她"],
};
const KIN_AT_END = new RegExp(`(?:${RELATION})$`);
/**
 * Each pair has the man first, and changeGender relies on this order.
 */
const KIN = [
  ["弟弟", "妹妹"],
  ["哥哥", "姐姐"],
  ["爸爸", "妈妈"],
  ["父亲", "母亲"],
  ["爷爷", "奶奶"],
  ["外公", "外婆"],
  ["儿子", "女儿"],
  ["孙子", "孙女"],
  ["丈夫", "妻子"],
  ["未婚夫", "未婚妻"],
  ["老公", "老婆"],
  ["男友", "女友"],
  ["男朋友", "女朋友"],
  ["叔叔", "阿姨"],
] as const;
const GENDER_ALONE = /^[男女][人性生孩子]*$/;
/** Matches "男" or "女" in the first clause of a description, but not in "女儿" or "男友". */
const GENDER = /(?<=^[^，。]*)(?<![父母子儿宫])[男女](?![儿友婿])/;

export function renamePerson(
  instruction: Instruction,
  who: string,
  name: string,
): AppScript | undefined {
  const { script } = instruction;
  const person = personIn(instruction, who);
  // Words for a part of the story, not a person, are left to other handlers instead of causing the
  // refusal below.
  if (!person && PART_OF_STORY.test(who)) return undefined;
  // The user may have renamed the character by hand: then only the texts still have the former name.
  if (!person && script.characters.some((each) => each.name === name))
    return replaceWords(instruction, who, name);
  if (!person?.name) throw new Refusal(422, `人物里没有“${who}”`);
  // Keeping one's own name is no clash. Another character's name is refused, since the texts could
  // no longer tell the two apart.
  if (person.name !== name) refuseTaken(script, name);
  // Leaves the time of day as it is: in "黄昏，小雨", "小雨" is the weather.
  return IS_KIND.test(person.name) && !isTitled(person.name) && !FAMILIAR.test(person.name)
    ? nameKind(script, person, name)
    : replaceAll(script, person.name, name, "timeOfDay");
}

/** Names a character who was called only "老鼠". "一只老鼠" stays in the texts, since it may be another mouse. */
function nameKind(script: AppScript, person: AppCharacter, name: string): AppScript {
  const kind = person.name!;
  // A preceding "我的" is swallowed as well, because "我的" before a proper name would read wrongly.
  const called = new RegExp(`(?<![一两][只个位名对])(?:我的?)?${literal(kind)}`, "g");
  return reword(script, (text) => text.replace(called, name));
}

function reinventName(instruction: Instruction, who: string): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  // The new name has to suit the person's gender. The search gives undefined when the stock is
  // used up.
  const name = unusedName(instruction.script, genderOf(person));
  return name ? renamePerson(instruction, who, name) : undefined;
}

export function unusedName(script: AppScript, gender?: Gender): string | undefined {
  // Searches the whole script as text, so a name that is merely mentioned in a scene or
  // description is ruled out too.
  const text = JSON.stringify(script);
  // With "唐豆" in the cast, a new "唐豆豆" would contain the existing name, and replacing one would
  // also hit the other.
  const isLikeOther = (name: string) =>
    script.characters.some((other) => other.name && name.startsWith(other.name));
  // Names that suit the script's genre come first.
  return [...namesIn(taleOf(script.genre ?? "")), ...OWN_NAMES].find(
    (name) =>
      !text.includes(name) && !isLikeOther(name) && (!gender || genderOf({ name }) === gender),
  );
}

export function refuseTaken({ characters }: AppScript, name: string): void {
  // An empty name passes, so that characters without names never count as a clash.
  if (name && characters.some((character) => character.name === name))
    throw new Refusal(422, `剧本里已经有“${name}”了，请换一个名字`);
}

export function changeGender(
  instruction: Instruction,
  who: string,
  gender: string,
): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  // Swaps only a leading "男" or "女" of the occupation before the person's name, as in "女法医林夏".
  const script = withJob(instruction.script, person, (job) => job.replace(/^[男女]/, gender));
  // Each pair is tried in turn on the role, so "江晚的妹妹" becomes "江晚的弟弟" for a man.
  const role = KIN.reduce(
    (said, [man, woman]) => (gender === "男" ? said.replace(woman, man) : said.replace(man, woman)),
    person.role ?? "",
  );
  // PRONOUNS has entries for "男" and "女" alone, so gender must be one of these.
  const told = (person.description ?? "").replace(...PRONOUNS[gender]!).replace(GENDER, gender);
  // If the first clause still doesn't state a gender, it is put in front: "二十六岁，摄影师。" becomes
  // "女性。二十六岁，摄影师。".
  const description = GENDER.test(told) ? told : `${gender}性。${told}`;
  return withCharacter(script, person, { role, description });
}

function changeTrait(instruction: Instruction, who: string, trait: string): AppScript | undefined {
  const person = personIn(instruction, who);
  // "更…" or "别的" compares or rejects, and names no trait that could be written down.
  if (!person || /^(?:更|别的|其他|另)/.test(trait)) return undefined;
  const { description = "" } = person;
  // Anything that isn't an occupation is treated as a matter of character, where contradicting
  // traits are removed.
  if (!NEW_JOB.test(trait)) return withNature(instruction.script, person, [trait]);
  return withCharacter(
    withJob(instruction.script, person, () => trait),
    person,
    {
      description: `${trait}。${description.replace(FORMER_JOB, "")}`,
    },
  );
}

function deepenPerson(instruction: Instruction, who: string, depth: string): AppScript | undefined {
  const person = personIn(instruction, who);
  const words = DEPTHS[depth];
  if (!person || !words) return undefined;
  const { description = "" } = person;
  // Asking for the same depth twice returns the script unchanged instead of repeating the
  // sentence.
  return description.includes(words)
    ? instruction.script
    : withCharacter(instruction.script, person, { description: `${description}${words}。` });
}

function changePerson(instruction: Instruction, who: string, to: string): AppScript | undefined {
  // A bare "男" or "女人" is neither a name nor an occupation, so it isn't handled here.
  if (GENDER_ALONE.test(to)) return undefined;
  // An unknown name with a kind, such as an occupation, suggests that the user means somebody new,
  // so adding a character is proposed.
  if (!personIn(instruction, who) && isName(who) && IS_KIND.test(to))
    throw new Declined(`人物里没有“${who}”`, `加一个角色，${who}，${to}`);
  const changed = makePerson(instruction, who, to);
  // "公司的前台" is no name, since it has a "的".
  if (!changed && to.includes("的")) return changeTrait(instruction, who, to);
  // The person exists, but makePerson couldn't settle what the new words are. The message offers
  // both readings as requests.
  if (!changed && personIn(instruction, who))
    throw new Refusal(
      422,
      `“${to}”是名字还是身份？请说：把${who}改名为${to}，或者：把${who}的身份改成${to}`,
    );
  return changed;
}

/** Changes a character: "让周屿当医生", "把唐豆改成唐小豆". */
export function makePerson(
  instruction: Instruction,
  who: string,
  to: string,
): AppScript | undefined {
  const { script } = instruction;
  // "把陈爷爷改成陈奶奶" changes the name, since both begin with the same surname.
  const isSurnamed = NAME.test(to) && to[0] === who[0] && personIn(instruction, who);
  if (isSurnamed) return renamePerson(instruction, who, to);
  // An ending such as "师" or "长" points to an occupation, even if the word begins like a surname.
  // Names from the tales are exempt from this test.
  const isCalled = (NAME.test(to) && !/[员师长家]$/.test(to)) || OWN_NAMES.includes(to);
  // "江晚的妹妹" is a relation only if "江晚" is in the cast and isn't the person being changed.
  const isRelative = script.characters.some(
    ({ name }) => name !== who && name === RELATIVE.exec(to)?.[1],
  );
  // A word that looks like both a name and a kind, or like neither, makes the two tests equal and
  // so leaves the matter unsure.
  const isSure = isRelative || ROLE.test(to) || isCalled !== IS_KIND.test(to);
  const person = isSure ? personIn(instruction, who) : undefined;
  if (!person) return undefined;
  if (isRelative) return withRelation(script, person, to);
  if (ROLE.test(to)) return withCharacter(script, person, { role: to });
  // Changes the kind of animal or relative in a role: "把土豆改成猫".
  const former = [ANIMAL, KIN_AT_END].find((kind) => kind.test(to));
  const role = former && person.role?.replace(former, to);
  // If the role didn't mention such a kind, nothing has changed yet, and the word is handled below
  // as a name or trait.
  if (role && role !== person.role) return withCharacter(script, person, { role });
  return isCalled ? renamePerson(instruction, who, to) : changeTrait(instruction, who, to);
}

/** Changes the occupation right before somebody's name, as in "女法医林夏". */
const withJob = (script: AppScript, { name = "" }: AppCharacter, change: (job: string) => string) =>
  reword(script, (text) =>
    text.replace(JOB, (job, place: number) =>
      text.startsWith(name, place + job.length) ? change(job) : job,
    ),
  );
