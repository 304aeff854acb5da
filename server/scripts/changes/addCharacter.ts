import { randomUUID } from "node:crypto";
import { Dice } from "../../media/Dice";
import { moodNamed } from "../story/tales";
import { type AppScript, episodeIn } from "./AppScript";
import { addMoment } from "./changeScenes";

const ADDING =
  /(?:增加|添加|加上|加入|加|添|安排|新增|来)(?:了|进来)?(?:[一两]?[个位名只条])?([^，。]{0,10}?(弟弟|妹妹|哥哥|姐姐|爸爸|妈妈|父亲|母亲|爷爷|奶奶|外婆|外公|儿子|女儿|舅舅|姑姑|叔叔|表[哥姐弟妹]|徒弟|师[父傅兄姐弟妹]|朋友|闺蜜|兄弟|同事|同学|同桌|邻居|前任|情敌|反派|对手|搭档|助理|秘书|保镖|角色|人物|配角|男二|女二|猫|狗|鹅|兔子|鹦鹉))(?:[，,]?(?:名字)?(?:叫做?|名叫|取名)[“「]?([^，。”」\s]{1,8}))?/;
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
export function addCharacter(script: AppScript, instructions: string): AppScript | undefined {
  const [, wanted = "", relation = "", wishedName] = ADDING.exec(instructions) ?? [];
  if (!relation) return undefined;

  const { characters, episodes } = script;
  const host = characters.find(({ name }) => name && instructions.includes(name)) ?? characters[0];
  const dice = new Dice(instructions + characters.length);
  const isAnimal = ANIMAL.test(relation);
  const isOpponent = OPPONENT.test(relation);
  const surname = KIN.test(relation) ? host?.name?.[0] : dice.pick(SURNAMES);
  const name =
    wishedName ?? (isAnimal ? dice.pick(PETS) : `${surname ?? ""}${dice.pick(GIVEN_NAMES)}`);
  const isOfHost = host?.name && !/角色|人物|配角|男二|女二|反派/.test(relation);
  const newcomer = {
    id: `new_${randomUUID().slice(0, 8)}`,
    name,
    role: isOfHost ? `${host.name}的${wanted.replace(/^.*的/, "")}` : wanted,
    ...(isAnimal ? PET : isOpponent ? RIVAL : { description: dice.pick(NATURES), tags: ["倔强"] }),
  };

  const others = characters.filter((player) => player !== host);
  const cast = [host ?? {}, ...others, {}, {}, {}].slice(0, 4);
  const arrival = isAnimal ? "宠物" : isOpponent ? "来敌" : "新人";
  const moment = dice.pick(moodNamed(arrival).moments);
  const grown = { ...script, characters: [...characters, newcomer] };
  const episode = episodeIn(script, instructions) ?? episodes[0];
  return episode ? addMoment(grown, episode, moment, [...cast, newcomer]) : grown;
}
