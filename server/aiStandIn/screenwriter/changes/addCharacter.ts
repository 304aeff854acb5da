/*
 * Adds new characters to the script from a wish such as "给林夏加一个弟弟，叫林小北". `addCharacters` splits
 * the wish into one wish per person, and `addCharacter` adds them one after the other, each to the
 * script that the one before returned. For each person it reads the wish, finds whom the newcomer
 * belongs to, and fills in the name, role and description that the user left open. If the request
 * names an episode, the newcomer also gets a moment at its end.
 */
import { randomUUID } from "node:crypto";
import { Dice } from "../../../media/Dice";
import { genderOf } from "../people/genderOf";
import {
  isAdjective,
  isName,
  isRelative,
  type Newcomer,
  readNewcomer,
} from "../people/readNewcomer";
import { ANIMAL } from "../people/relations";
import { titled } from "../people/titled";
import { isOpponent, inventTraits } from "../people/inventedTraits";
import { readNumber } from "../../../readNumber";
import { literal } from "../story/patternOf";
import { asSentence } from "../story/sentencesOf";
import { moodNamed } from "../story/tales";
import { addMoment } from "./addMoment";
import type { AppCharacter, AppScript } from "./AppScript";
import { refuseTaken } from "./changePeople";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";

export const CHARACTER_FORMS: readonly Form[] = [
  [
    "(给{})?加{(?:数)|几}个“{…}”",
    addCharacters,
    "给林夏加一个弟弟，叫林小北",
    "加一个角色，林夏的妹妹林秋",
    "加个女主，叫小美",
    "林夏应该有个老师，叫陈河",
    "她妈妈也应该是一个角色，叫林秋",
    "加个院长，五十多岁，姓钱",
  ],
];

/**
 * Relatives who take the surname of the hero. "妈妈" isn't among them.
 */
const KIN = /^(弟弟|妹妹|哥哥|姐姐|爸爸|父亲|爷爷|儿子|女儿|姑姑|叔叔)$/;

/** Finds the names in "叫大宝和小宝" or "男的叫阿杰，女的叫小美". */
const NAMES =
  /(?<=^|，)([男女]的|)(?:另?一[个位])?(?:分别)?叫(.{2,3}?)(?:[和、跟](.{2,3}))?(?=，|$)/g;
/** Finds "胖" and "瘦" in "一个胖一个瘦". */
const SORTS = /另?一[个位]([^，]+?)(?=，?另?一[个位]|，|$)/g;
const EVERYBODY = "大家";
/** Matches people who are called by their title, such as "皇上". */
const SOVEREIGN = /^(?:皇[上帝后]|太后|国王|王后|女王|魔王|阎王|月老|财神|孟婆|龙王)$/;
const MOST_AT_ONCE = 5;
const GIVEN_NAMES = {
  女: ["晓晴", "念安", "秋月", "小雨", "雅琴", "若兰", "晚晴", "思思"],
  男: ["小川", "一鸣", "志远", "大勇", "子昂", "明辉", "建国", "小北"],
};
const SURNAMES = ["陈", "苏", "顾", "叶", "梁"];
const PETS = ["年糕", "芝麻", "元宝", "包子", "豆包", "煤球"];

/**
 * Picks from the names of both genders if the role doesn't tell the gender.
 */
function givenName({ characters }: AppScript, part: string, dice: Dice): string {
  const gender = genderOf({ role: part });
  const fitting = gender ? GIVEN_NAMES[gender] : Object.values(GIVEN_NAMES).flat();
  return dice.pick(unused(fitting, characters));
}

/**
 * A given name is taken if a character's name ends with it, so "林小北" blocks "小北". If all are taken
 * they may repeat, so there is always one to pick.
 */
function unused(names: readonly string[], characters: readonly AppCharacter[]): readonly string[] {
  const free = names.filter((given) => !characters.some(({ name }) => name?.endsWith(given)));
  return free.length > 0 ? free : names;
}

function addCharacters(instruction: Instruction, whose: string, count: string, wish: string) {
  const [first = ""] = wish.split("，");
  // Repeats the first clause for each name: "同事，男的叫阿杰，女的叫小美" gives "同事，男的，叫阿杰" and "同事，女的，叫小美".
  const names = [...wish.matchAll(NAMES)].flatMap(([, sort = "", ...called]) =>
    called.filter(Boolean).map((name) => `${first}，${sort && `${sort}，`}叫${name}`),
  );
  // Used only if the wish doesn't tell the people apart. A count that reads as zero becomes two,
  // and "八个" becomes five.
  const number = Math.min(readNumber(count) || 2, MOST_AT_ONCE);
  const sorts = [...wish.matchAll(SORTS)].map(([, sort]) => `${first}，${sort}`);
  // Takes the first list with at least two entries, names before sorts. Two names therefore give
  // two people, even if the count says three.
  const [wishes = Array.from({ length: number }, () => wish)] = [names, sorts].filter(
    ({ length }) => length > 1,
  );
  // One wish that can't be read makes the whole result `undefined`, so the script is never
  // returned with only some of the people.
  return wishes.reduce<AppScript | undefined>(
    (script, one) => script && addCharacter({ ...instruction, script }, whose, one),
    instruction.script,
  );
}

export function addCharacter(
  { script, words, place, episodes }: Instruction,
  whose: string,
  wish: string,
): AppScript | undefined {
  const newcomer = readNewcomer(wish);
  if (!newcomer) return undefined;
  const host = hostOf(newcomer, whose, script);
  refuseTaken(script, newcomer.name);

  // The lead stands in as `hero` for the surname and the scene even if the newcomer isn't related
  // to anyone. `owner` only decides whose name the role carries.
  const hero = host ?? script.characters[0] ?? {};
  // In "加一个弟弟", the brother is the lead's.
  const owner = host ?? (newcomer.nature || whose === EVERYBODY ? {} : hero);
  // The number of characters grows with each person added, so several people from one request get
  // different seeds.
  const dice = new Dice(words + script.characters.length);
  const character = {
    id: `new_${randomUUID().slice(0, 8)}`,
    name: nameFor(newcomer, wish, hero, script, dice),
    role: roleOf(newcomer, owner),
    description: descriptionOf(newcomer, hero, dice),
    tags: [],
  };
  const grown = { ...script, characters: [...script.characters, character] };
  const [episode] = episodes;
  if (!place || !episode) return grown;

  const others = script.characters.filter((player) => player !== hero);
  // Filled up and cut to exactly four, so that the newcomer always comes fifth. With two
  // characters, the cast is those two, two empty players and the newcomer.
  const cast = [hero, ...others, {}, {}, {}].slice(0, 4);
  const moment = dice.pick(moodNamed(arrivalOf(newcomer)).moments);
  return addMoment(grown, { episode, index: episode.scenes.length }, moment, [...cast, character]);
}

/** Gives 林夏 for "林夏的弟弟" and "一只狗，林夏养的". */
function hostOf({ nature, told }: Newcomer, whose: string, { characters }: AppScript) {
  const isAnybodys = !whose || whose === EVERYBODY;
  // In "林夏妈妈的同事", what follows the name is a relative, so 林夏 isn't the host.
  const isHost = ({ name = "" }: AppCharacter) =>
    (nature.startsWith(name) && !isRelative(nature.slice(name.length))) ||
    told.split("，").some((clause) => [`${name}的`, `${name}养的`].includes(clause));
  // Characters without a name have to be left out, because any text starts with an empty name.
  const host = characters.find(
    (person) => person.name && (isAnybodys ? isHost(person) : person.name === whose),
  );
  const missing = isAnybodys ? isName(nature) && nature : whose;
  if (!host && missing) throw new Declined(`人物里没有“${missing}”`, `加一个角色，${missing}`);
  return host;
}

/**
 * Names the owner if the wish does, as in "林夏的同事", or if the newcomer is a relative. Otherwise the
 * role is the part alone.
 */
const roleOf = ({ nature, part }: Newcomer, { name }: AppCharacter) =>
  name && (nature === name || isRelative(part)) ? `${name}的${part}` : part;

function nameFor(
  { name, part }: Newcomer,
  wish: string,
  hero: AppCharacter,
  script: AppScript,
  dice: Dice,
): string {
  const [, wished] = /姓(\p{Script=Han})/u.exec(wish) ?? [];
  const isFamily = KIN.test(part) && isName(hero.name ?? "");
  // A surname from the wish, as in "姓钱", comes before the family's. So a "弟弟" of 林夏 is called 林
  // and a given name, unless the wish says otherwise.
  const surname = wished ?? (isFamily ? hero.name![0]! : dice.pick(SURNAMES));
  if (name) return name;
  if (SOVEREIGN.test(part)) return part;
  const title = titled(surname, part) ?? titled(surname, wish);
  // A relative is called by a title only if the wish gives a surname.
  if (title && (wished || !isRelative(part))) return title;
  return ANIMAL.test(part)
    ? dice.pick(unused(PETS, script.characters))
    : surname + givenName(script, part, dice);
}

/**
 * The nature is left out if it is just the hero's name, which the role already shows. An adjective
 * stands alone, while other natures are joined with the part by "的". Traits are invented only if
 * the user told nothing about the person.
 */
function descriptionOf({ nature, part, told }: Newcomer, { name }: AppCharacter, dice: Dice) {
  const known = nature === name ? "" : nature;
  const isWhole = known && (isRelative(part) || !isAdjective(known));
  return [
    isWhole ? `${known}的${part.replace("人物", "人")}` : known,
    told.replace(new RegExp(`(^|，)${literal(name ?? "")}的(?:，|$)`), "$1"),
    told ? "" : inventTraits(part, dice),
  ]
    .filter(Boolean)
    .map(asSentence)
    .join("");
}

/**
 * The result is the name of a mood for `moodNamed`. Animals are tested first, so a hostile one
 * still arrives as a pet.
 */
function arrivalOf({ part, told }: Newcomer): string {
  if (ANIMAL.test(part)) return "宠物";
  return isOpponent(part) || isOpponent(told) ? "来敌" : "新人";
}
