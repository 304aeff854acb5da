import { randomUUID } from "node:crypto";
import { Dice } from "../../media/Dice";
import { HEROES } from "../story/premise";
import { SURNAME } from "../story/readWish";
import { moodNamed } from "../story/tales";
import { SAID_OF_TEXT } from "../saidOfText";
import { addMoment } from "./addScenes";
import type { AppScript } from "./AppScript";
import { refuseTaken } from "./changePeople";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { PART, RELATION } from "./relations";

export const CHARACTER_FORMS: readonly Form[] = [
  [
    "(给?{})??(加|有了?)一个{…}",
    addCharacter,
    "给林夏加一个弟弟，叫林小北",
    "第1集加一个女记者，叫苏晴",
  ],
];

/** "(神秘的)女记者", "(周屿的)弟弟" */
const PERSON = new RegExp(`^(?:(.{1,12})的)?新?(${RELATION}|${PART}|[男女]?${HEROES.source})$`);
const NAMED =
  /，?(?:[他她它]|名字)?(?:就?叫做?|名叫|取名叫?)[“《]?(\p{Script=Han}{2,4}?)[”》]?(?:的(?=\p{Script=Han})|(?=，|$))/u;
/** "加一个新角色，是周屿的前女友" */
const PRESENTED = new RegExp(`^新?的?(?:${PART})，?是一?[个位名]?`);
/** "神秘人物" */
const NATURE = /^(?:神秘|年轻|善良|可爱|搞笑|漂亮|聪明|厉害)(?!的|人$|人，)/;
/** "加一个人物，老李，卖报纸的" */
const PRESENTED_NAME = new RegExp(
  `(?<=^[^，]+)，(${SURNAME}\\p{Script=Han}{1,2}|[老小阿]\\p{Script=Han})(?=，|$)`,
  "u",
);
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

/** "给林夏加一个弟弟", "加一个女记者，叫苏晴": somebody new. Where an episode is named, they arrive in it. */
export function addCharacter(
  { script, words, place, episodes }: Instruction,
  whose: string,
  wish: string,
): AppScript | undefined {
  const { characters } = script;
  const [, wishedName = ""] = NAMED.exec(wish) ?? PRESENTED_NAME.exec(wish) ?? [];
  // "加一个弟弟，叫江小北，天天逃课"
  const [who = "", ...habits] = wish
    .replace(NAMED, "")
    .replace(PRESENTED_NAME, "")
    .replace(PRESENTED, "")
    .replace(NATURE, "$&的")
    .split("，");
  const [, nature = "", relation] = PERSON.exec(who) ?? [];
  if (habits.some((habit) => SAID_OF_TEXT.test(habit))) return undefined;
  const host = characters.find(({ name }) => name && (name === whose || name === nature));
  if (!relation || (whose && !host)) return undefined;
  refuseTaken(script, wishedName);

  const dice = new Dice(words + characters.length);
  const [hero = {}, ...others] = host
    ? [host, ...characters.filter((player) => player !== host)]
    : characters;
  const isAnimal = ANIMAL.test(relation);
  const isOpponent = OPPONENT.test(relation);
  const [, wishedSurname] = /姓(\p{Script=Han})/u.exec(wish) ?? [];
  const surname = wishedSurname ?? (KIN.test(relation) ? hero.name?.[0] : dice.pick(SURNAMES));
  const name =
    wishedName || (isAnimal ? dice.pick(PETS) : `${surname ?? ""}${dice.pick(GIVEN_NAMES)}`);
  const isOfHero = hero.name && new RegExp(`^(?:${RELATION})$`).test(relation);
  const { description, tags } = isAnimal
    ? PET
    : isOpponent
      ? RIVAL
      : { description: dice.pick(NATURES), tags: ["倔强"] };
  const told = [nature === hero.name ? "" : nature, habits.join("，")].filter(Boolean);
  const newcomer = {
    id: `new_${randomUUID().slice(0, 8)}`,
    name,
    role: isOfHero ? `${hero.name}的${relation}` : relation,
    description: [...told, description].join("。"),
    tags,
  };

  const grown = { ...script, characters: [...characters, newcomer] };
  const [episode] = episodes;
  if (!place || !episode) return grown;

  const cast = [hero, ...others, {}, {}, {}].slice(0, 4);
  const arrival = isAnimal ? "宠物" : isOpponent ? "来敌" : "新人";
  const moment = dice.pick(moodNamed(arrival).moments);
  const spot = { episode, index: episode.scenes.length };
  return addMoment(grown, spot, moment, [...cast, newcomer]);
}
