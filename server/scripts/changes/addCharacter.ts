import { randomUUID } from "node:crypto";
import { Dice } from "../../media/Dice";
import { moodNamed } from "../story/tales";
import { addMoment } from "./addScenes";
import type { AppScript } from "./AppScript";
import { refuseTaken } from "./changePeople";
import type { Instruction } from "./Instruction";

/** Whom one can add. */
export const RELATION =
  "弟弟|妹妹|哥哥|姐姐|爸爸|妈妈|父亲|母亲|爷爷|奶奶|外婆|外公|儿子|女儿|舅舅|姑姑|叔叔|表[哥姐弟妹]|徒弟|师[父傅兄姐弟妹]|[男女]?朋友|前?[男女]友|闺蜜|兄弟|同事|同学|同桌|邻居|前任|情敌|反派|对手|搭档|助理|秘书|保镖|角色|人物|配角|男二|女二|猫|狗|鹅|兔子|鹦鹉";
const KIN = /^(弟弟|妹妹|哥哥|姐姐|爸爸|父亲|爷爷|儿子|女儿|姑姑|叔叔)$/;
const OPPONENT = /反派|对手|情敌/;
const ANIMAL = /猫|狗|鹅|兔子|鹦鹉/;

const GIVEN_NAMES = ["小川", "念安", "一鸣", "知秋", "小满", "晓星"];
const SURNAMES = ["陈", "苏", "顾", "叶", "梁"];
const PETS = ["年糕", "芝麻", "元宝", "包子"];

const NATURES = [
  "嘴上总爱抬杠，真出事时却跑得比谁都快。想证明自己已经能保护别人。",
  "笑起来没心没肺，行李里却藏着一封不敢拆的信。想找一个可以重新开始的地方。",
  "话不多，什么都看在眼里。想弄清楚当年那件事，为什么没有人肯告诉自己。",
];
const PET = {
  description: "来历不明，脾气很大，只在下雨天肯让人抱。想占住屋里最暖和的位置。",
  tags: ["黏人", "神秘"],
};
const RIVAL = {
  description: "从不大声说话，总比别人早到一步。想拿回多年前被夺走的东西，不在乎等多久。",
  tags: ["从容", "危险"],
};

/** "给林夏加一个弟弟": somebody new, who arrives in a scene of their own. */
export function addCharacter(
  { script, words, episodes }: Instruction,
  whose: string,
  nature: string,
  relation: string,
  wishedName: string,
): AppScript | undefined {
  const { characters } = script;
  const host = characters.find(({ name }) => name && (name === whose || name === nature));
  if (whose && !host) return undefined;
  refuseTaken(script, wishedName);

  const dice = new Dice(words + characters.length);
  const [hero = {}, ...others] = host
    ? [host, ...characters.filter((player) => player !== host)]
    : characters;
  const isAnimal = ANIMAL.test(relation);
  const isOpponent = OPPONENT.test(relation);
  const surname = KIN.test(relation) ? hero.name?.[0] : dice.pick(SURNAMES);
  const name =
    wishedName || (isAnimal ? dice.pick(PETS) : `${surname ?? ""}${dice.pick(GIVEN_NAMES)}`);
  const isOfHero = hero.name && !/角色|人物|配角|男二|女二|反派/.test(relation);
  const { description, tags } = isAnimal
    ? PET
    : isOpponent
      ? RIVAL
      : { description: dice.pick(NATURES), tags: ["倔强"] };
  const newcomer = {
    id: `new_${randomUUID().slice(0, 8)}`,
    name,
    role: isOfHero ? `${hero.name}的${relation}` : relation,
    description: nature && nature !== hero.name ? `${nature}。${description}` : description,
    tags,
  };

  const cast = [hero, ...others, {}, {}, {}].slice(0, 4);
  const arrival = isAnimal ? "宠物" : isOpponent ? "来敌" : "新人";
  const moment = dice.pick(moodNamed(arrival).moments);
  const grown = { ...script, characters: [...characters, newcomer] };
  const [episode] = episodes;
  return episode ? addMoment(grown, episode, moment, [...cast, newcomer]) : grown;
}
