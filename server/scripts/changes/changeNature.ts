/*
 * Changes what a character is like, in the description and the tags. changeNature puts the wanted
 * trait first and drops the sentences and tags that speak against it, which oppositeOf finds in
 * pairs of word lists. describeAnew replaces the whole description instead. Both return undefined
 * when personIn finds nobody.
 */
import { asSentence, sentencesOf } from "../story/sentencesOf";
import { type AppScript, withCharacter } from "./AppScript";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { personIn } from "./personIn";

/** Who is the one can't go on being the other. */
const OPPOSITES: readonly (readonly [string, string])[] = [
  [
    "活泼|开朗|外向|话多|幽默|主动|爱笑|热情",
    "话不多|话少|沉默|寡言|内向|冷静|高冷|冷淡|冷漠|倔强|被动",
  ],
  [
    "温柔|善良|可爱|单纯|天真|温和|体贴|憨厚|老实",
    "冷酷|霸道|毒舌|腹黑|抬杠|危险|不择手段|阴险|狡猾|刻薄|暴躁",
  ],
  ["坚强|强势|勇敢|大胆|独立|果断|自信", "软弱|胆小|害怕|心软|爱哭|犹豫|脆弱|懦弱|自卑"],
  ["成熟|稳重|聪明|机灵|理智", "幼稚|冒失|笨|冲动"],
];
/**
 * These words also make up the first form, so a word added to OPPOSITES is at once understood as a
 * wish and used for finding contradictions.
 */
const TRAITS = OPPOSITES.flat().join("|");
/** As a description puts it. */
const SAID: Readonly<Record<string, string>> = { 坏: "不择手段", 狠: "不择手段", 傲娇: "嘴硬心软" };

/** "更详细的", "两句话" */
export const OF_DESCRIPTION =
  /^(?:更|再|别的|其他|另|详细|简[单短洁])|(?:句话?|个字|一点儿?|一些|[更点些的])$/;

export const NATURE_FORMS: readonly Form[] = [
  [
    `把{}(的?(性格|脾气|人设))?更{${TRAITS}|${Object.keys(SAID).join("|")}}一点?`,
    changeNature,
    "周屿再温柔一点",
    "把唐豆的性格改得活泼一点",
  ],
  [`把{}的?(性格|脾气|人设)改成{新}`, changeNature, "把林夏的性格改成爱笑"],
  [
    "把{}的?(人物|角色)?(介绍|简介|描述|小传)改成{…}",
    describeAnew,
    "把林夏的介绍改成退休邮递员，爱唱歌",
  ],
];

/** "把唐豆的性格改得活泼一点": what was said against it goes. */
function changeNature(instruction: Instruction, who: string, trait: string): AppScript | undefined {
  const person = personIn(instruction, who);
  if (!person) return undefined;
  // "更狠一点" is written down as 不择手段, which the pairs know, so a sentence with 善良 or 温柔 then goes.
  const said = SAID[trait] ?? trait;
  const { description = "", tags = [] } = person;
  const against = new RegExp(oppositeOf(said));
  // The same sentence is dropped along with its opposites, so asking twice doesn't write it twice.
  const isLeft = (text: string) => text !== asSentence(said) && !against.test(text);
  return withCharacter(instruction.script, person, {
    description: [asSentence(said), ...sentencesOf(description).filter(isLeft)].join(""),
    tags: [said, ...tags.filter((tag) => tag !== said && !against.test(tag))],
  });
}

/** "把林夏的介绍改成退休邮递员，爱唱歌": in their words, unless they only say how it should be. */
function describeAnew(instruction: Instruction, who: string, wish: string): AppScript | undefined {
  const person = OF_DESCRIPTION.test(wish) ? undefined : personIn(instruction, who);
  // Takes off an opening quotation mark or colon and a closing quotation mark that came along with
  // the wish.
  const description = asSentence(wish.replace(/^[“：:]+|”$/g, ""));
  return person && withCharacter(instruction.script, person, { description });
}

function oppositeOf(trait: string): string {
  const pair = OPPOSITES.find((sides) => sides.some((side) => side.split("|").includes(trait)));
  // A trait in none of the pairs, such as 嘴硬心软, gets a pattern that never matches, so nothing is
  // removed on its account. The lookup compares whole words: 心软 being listed doesn't make 嘴硬心软
  // known.
  return pair?.find((side) => !side.split("|").includes(trait)) ?? "(?!)";
}
