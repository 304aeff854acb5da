/*
 * Gives a newcomer a stock description that suits an animal, an opponent or anybody else, and
 * takes such descriptions out again by their exact wording.
 */
import type { Dice } from "../../../media/Dice";
import { ANIMAL } from "./relations";

/**
 * The word must end its phrase: "林夏的对手" is an opponent, "反派的妹妹" is not.
 */
const OPPONENT = /(?<![^，的])(?:反派|对手|情敌)(?![^，])/;

const OF_ANIMAL = "来历不明，脾气很大，只在下雨天肯让人抱。想占住屋里最暖和的位置。";
const OF_OPPONENT = "从不大声说话，总比别人早到一步。想拿回多年前被夺走的东西，不在乎等多久。";
const OF_OTHERS = [
  "嘴上总爱抬杠，真出事时却跑得比谁都快。想证明自己已经能保护别人。",
  "笑起来没心没肺，行李里却藏着一封不敢拆的信。想找一个可以重新开始的地方。",
  "话不多，什么都看在眼里。想弄清楚当年那件事，为什么没有人肯告诉自己。",
];

export const isOpponent = (part: string): boolean => OPPONENT.test(part);

export function inventTraits(part: string, dice: Dice): string {
  if (ANIMAL.test(part)) return OF_ANIMAL;
  return isOpponent(part) ? OF_OPPONENT : dice.pick(OF_OTHERS);
}

export const withoutInventedTraits = (description: string): string =>
  [OF_ANIMAL, OF_OPPONENT, ...OF_OTHERS].reduce(
    (left, text) => left.replace(text, ""),
    description,
  );
