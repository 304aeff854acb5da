/*
 * Adds a newcomer to the cast from an order such as "给林夏加一个弟弟", and makes up whatever the person
 * left out. The order is read into a part, a nature and what else is told; from these and the dice
 * come name, role, description and tags. Where an episode is named, the newcomer also gets a
 * moment of arrival there. An order that can't be read as a newcomer gives undefined, while one
 * that names an unknown person is refused.
 */
import { randomUUID } from "node:crypto";
import { Dice } from "../../media/Dice";
import { Refusal } from "../../Refusal";
import { moodNamed } from "../story/tales";
import { addMoment } from "./addScenes";
import type { AppScript } from "./AppScript";
import { refuseTaken } from "./changePeople";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { isName, isRelative, readNewcomer } from "./readNewcomer";

export const CHARACTER_FORMS: readonly Form[] = [
  [
    "((给|让)?{})??(也|还|应该|得|要)*(加|有了?)(一个|(?=新?(角色|人物))){…}",
    addCharacter,
    "给林夏加一个弟弟，叫林小北",
    "加一个角色，林夏的妹妹林秋",
    "加个女主，叫小美",
    "林夏应该有个老师，叫陈河",
  ],
  [
    "{…}(也|还|应该|得|要|可以)*是一个(角色|人物)(，{…})?",
    addMentioned,
    "她妈妈也应该是一个角色，叫林秋",
  ],
];

const KIN = /^(弟弟|妹妹|哥哥|姐姐|爸爸|父亲|爷爷|儿子|女儿|姑姑|叔叔)$/;
/**
 * The word has to stand alone or after 的, and end its clause: "林夏的对手" is an opponent, "对手的妹妹" is
 * not.
 */
const OPPONENT = /(?<![^，的])(?:反派|对手|情敌)(?![^，])/;
const ANIMAL = /猫|狗|鹅|兔子|鹦鹉/;

const GIVEN_NAMES = ["小川", "念安", "一鸣", "知秋", "小满", "晓星"];
const SURNAMES = ["陈", "苏", "顾", "叶", "梁"];
const PETS = ["年糕", "芝麻", "元宝", "包子"];

const NATURES = [
  {
    habit: "嘴上总爱抬杠，真出事时却跑得比谁都快。",
    wish: "想证明自己已经能保护别人。",
    tags: ["嘴硬", "仗义"],
  },
  {
    habit: "笑起来没心没肺，行李里却藏着一封不敢拆的信。",
    wish: "想找一个可以重新开始的地方。",
    tags: ["开朗", "有心事"],
  },
  {
    habit: "话不多，什么都看在眼里。",
    wish: "想弄清楚当年那件事，为什么没有人肯告诉自己。",
    tags: ["沉默", "敏锐"],
  },
];
const PET = {
  description: "来历不明，脾气很大，只在下雨天肯让人抱。想占住屋里最暖和的位置。",
  tags: ["黏人", "神秘"],
};
const RIVAL = {
  description: "从不大声说话，总比别人早到一步。想拿回多年前被夺走的东西，不在乎等多久。",
  tags: ["从容", "危险"],
};

/** Whoever tells what somebody is like wants nobody else's habits. */
function natureFor(told: string, dice: Dice) {
  const { habit, wish, tags } = dice.pick(NATURES);
  // With something told, only the wish is added and the tags stay empty, since the habit and its
  // tags could contradict the person's words.
  return told ? { description: wish, tags: [] } : { description: habit + wish, tags };
}

/** "她妈妈也应该是一个角色，叫林秋": somebody of whom the story only speaks. */
function addMentioned(instruction: Instruction, who: string, told: string): AppScript | undefined {
  const [lead = {}] = instruction.script.characters;
  // With 林夏 as the first character, "她妈妈" becomes "林夏的妈妈", so that addCharacter can find the host
  // by the name in front. 他们 and 她们 are left alone.
  const wish = who.replace(/^[他她](?!们)的?/, `${lead.name}的`);
  return addCharacter(instruction, "", [wish, told].filter(Boolean).join("，"));
}

/** "给林夏加一个弟弟", "加一个女记者，叫苏晴": somebody new. Where an episode is named, they arrive in it. */
export function addCharacter(
  { script, words, place, episodes }: Instruction,
  whose: string,
  wish: string,
): AppScript | undefined {
  const { characters } = script;
  const newcomer = readNewcomer(wish);
  if (!newcomer) return undefined;
  const { part, nature, told } = newcomer;
  // The host is the person named before the order, or else the one whose name begins the
  // newcomer's nature.
  const host = characters.find(
    ({ name }) => name && (name === whose || (!whose && nature.startsWith(name))),
  );
  if (whose && !host) return undefined;
  if (!host && isName(nature)) throw new Refusal(422, `人物里没有“${nature}”`);
  refuseTaken(script, newcomer.name);

  // The size of the cast is part of the text, so the same order given again after an addition
  // hands the dice a different one.
  const dice = new Dice(words + characters.length);
  const [hero = {}, ...others] = host
    ? [host, ...characters.filter((player) => player !== host)]
    : characters;
  const isAnimal = ANIMAL.test(part);
  const isOpponent = OPPONENT.test(`${part}，${told}`);
  const [, wishedSurname] = /姓(\p{Script=Han})/u.exec(wish) ?? [];
  // A surname asked for with 姓 wins. Otherwise the relatives in KIN take the first character of
  // the hero's name, as a 弟弟 of 林夏 takes 林, and others get one from the list.
  const surname = wishedSurname ?? (KIN.test(part) ? hero.name?.[0] : dice.pick(SURNAMES));
  const name =
    newcomer.name || (isAnimal ? dice.pick(PETS) : `${surname ?? ""}${dice.pick(GIVEN_NAMES)}`);
  const { description, tags } = isAnimal ? PET : isOpponent ? RIVAL : natureFor(told, dice);
  const isKin = isRelative(part);
  // A nature that is just the hero's name would only repeat what the role says already.
  const known = nature === hero.name ? "" : nature;
  // "秦墨失踪的女儿" says whole who she is, and "秦墨失踪" something else.
  const texts = [known && isKin ? `${known}的${part}` : known, told, description].filter(Boolean);
  const character = {
    id: `new_${randomUUID().slice(0, 8)}`,
    name,
    role: hero.name && isKin && (host || !nature) ? `${hero.name}的${part}` : part,
    description: texts.join("。"),
    tags,
  };

  const grown = { ...script, characters: [...characters, character] };
  const [episode] = episodes;
  if (!place || !episode) return grown;

  // Empty players fill the cast up to four, and more than four are cut, so the newcomer is always
  // the fifth: two characters give two names, two blanks, then the newcomer.
  const cast = [hero, ...others, {}, {}, {}].slice(0, 4);
  const arrival = isAnimal ? "宠物" : isOpponent ? "来敌" : "新人";
  const moment = dice.pick(moodNamed(arrival).moments);
  const spot = { episode, index: episode.scenes.length };
  return addMoment(grown, spot, moment, [...cast, character]);
}
