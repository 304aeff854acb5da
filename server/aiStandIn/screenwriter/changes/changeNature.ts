/*
 * Rewrites how a character is described, by a trait, an age or a whole new text. withNature adds
 * the new clauses and uses OPPOSITES to remove whatever contradicts them from both description and
 * tags, so the two stay in agreement.
 */
import { KIND } from "../people/relations";
import { withoutInventedTraits } from "../people/inventedTraits";
import { NUMBER } from "../../../readNumber";
import { asSentence, sentencesOf } from "../story/sentencesOf";
import { type AppCharacter, type AppScript, withCharacter } from "./AppScript";
import type { Form } from "./Form";
import { type Instruction, personIn } from "./Instruction";

/**
 * The two sides of a pair exclude each other. Each side is also regular expression source, so a
 * new word must be valid there, and it becomes a trait that requests can name.
 */
const OPPOSITES: readonly (readonly [string, string])[] = [
  [
    "活泼|开朗|外向|话多|幽默|主动|爱笑|热情",
    "话不多|话少|沉默|寡言|内向|冷静|高冷|冷淡|冷漠|倔强|被动",
  ],
  [
    "温柔|善良|可爱|单纯|天真|温和|体贴|憨厚|老实",
    "冷酷|霸道|毒舌|腹黑|抬杠|危险|不择手段|阴险|狡猾|刻薄|暴躁|泼辣|火爆",
  ],
  ["坚强|强势|勇敢|大胆|独立|果断|自信", "软弱|胆小|害怕|心软|爱哭|犹豫|脆弱|懦弱|自卑"],
  ["好人", "坏人|坏蛋|凶手"],
  ["成熟|稳重|聪明|机灵|理智", "幼稚|冒失|笨|冲动"],
];
export const NATURES = OPPOSITES.flat().join("|");
/**
 * The lookbehind skips negated traits: "不太温柔" doesn't count as "温柔".
 */
const TRAIT = new RegExp(`(?<!不[^，]{0,2}|没那么)(?:${NATURES})`);
const AGE = new RegExp(`(?:${NUMBER})[多几来]?岁`);
const JOB = new RegExp(`^[^，。]{0,4}(?:${KIND})。`);
/** How a description puts some traits: "坏" becomes "不择手段". */
const SAID: Readonly<Record<string, string>> = { 坏: "不择手段", 狠: "不择手段", 傲娇: "嘴硬心软" };

/** Matches wishes for a description, such as "更详细的" and "两句话". */
export const OF_DESCRIPTION =
  /^(?:更|再|别的|其他|另|详细|简[单短洁])|(?:句话?|个字|一点儿?|一些|[更点些的])$/;

export const NATURE_FORMS: readonly Form[] = [
  [
    `把{}(的?(性格|脾气|人设))?改?更{${NATURES}|${Object.keys(SAID).join("|")}}一点?`,
    changeNature,
    "把唐豆的性格改得活泼一点",
  ],
  [`把{}的?(性格|脾气|人设)改成{新}`, changeNature, "把林夏的性格改成爱笑"],
  [
    "把{}的?(人物|角色)?(介绍|简介|描述|小传)改成{…}",
    describeAnew,
    "把林夏的介绍改成退休邮递员，爱唱歌",
  ],
];

function changeNature(instruction: Instruction, who: string, trait: string): AppScript | undefined {
  const person = personIn(instruction, who);
  return person && withNature(instruction.script, person, [trait]);
}

export function withNature(
  script: AppScript,
  person: AppCharacter,
  clauses: readonly string[],
): AppScript {
  const told = clauses.map((clause) => SAID[clause] ?? clause);
  const { tags = [] } = person;
  const description = withoutInventedTraits(person.description ?? "");
  const text = asSentence(told.join("，"));
  // Clauses without a known trait still enter the description, but give no tag and remove nothing.
  const traits = told.flatMap((clause) => TRAIT.exec(clause)?.[0] ?? []);
  // "(?!)" matches nothing. Without it, a clause with neither trait nor age would leave an empty
  // pattern, which matches every sentence and would wipe the description.
  const against = new RegExp(
    [...traits.map(oppositeOf), AGE.test(text) ? AGE.source : "(?!)"].join("|"),
  );
  // Comparing with the new text keeps a repeated request from doubling the sentence.
  const isLeft = (said: string) => said !== text && !against.test(said);
  // The occupation is set aside so that it stays at the front, where JOB looks for it.
  const [job = ""] = JOB.exec(description) ?? [];
  const others = sentencesOf(description.slice(job.length)).map((sentence) =>
    sentence.includes("，") && against.test(sentence) ? withoutClause(sentence, against) : sentence,
  );
  // New traits lead the tags. Old ones follow unless they repeat or contradict them: "活泼" drives
  // out "内向".
  return withCharacter(script, person, {
    description: [job, text, ...others.filter(isLeft)].join(""),
    tags: [...traits, ...tags.filter((tag) => !traits.includes(tag) && !against.test(tag))],
  });
}

/** For a new age, removes only "二十六岁" from "二十六岁，摄影师。" */
const withoutClause = (sentence: string, against: RegExp) =>
  asSentence(
    sentence
      .replace(/。$/, "")
      .split("，")
      .filter((clause) => !against.test(clause))
      .join("，"),
  );

function describeAnew(instruction: Instruction, who: string, wish: string): AppScript | undefined {
  // "两句话" or "更详细的" says what the text should be like and isn't the text itself.
  const person = OF_DESCRIPTION.test(wish) ? undefined : personIn(instruction, who);
  const description = asSentence(wish.replace(/^[“：:]+|”$/g, ""));
  return person && withCharacter(instruction.script, person, { description });
}

function oppositeOf(trait: string): string {
  const pair = OPPOSITES.find((sides) => sides.some((side) => side.split("|").includes(trait)));
  // Returns the other side as a pattern, or one that matches nothing for an unknown trait.
  return pair?.find((side) => !side.split("|").includes(trait)) ?? "(?!)";
}
