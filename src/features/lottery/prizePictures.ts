/*
 * Chooses the picture for a prize by words in its name. Order matters: 随机 comes before the
 * numbers, so a random prize with 100 in its range keeps the random picture.
 */
import blindBox from "./assets/blind-box.svg";
import earphones from "./assets/earphones.svg";
import knowledge100 from "./assets/knowledge-100.svg";
import knowledge200 from "./assets/knowledge-200.svg";
import knowledge50 from "./assets/knowledge-50.svg";
import knowledgeRandom from "./assets/knowledge-random.svg";
import museumSet from "./assets/museum-set.svg";
import relic from "./assets/relic.svg";
import watch from "./assets/watch.svg";

/** The first pattern that matches a prize's name counts. */
const PICTURES = [
  [/耳机|airpods/i, earphones],
  [/盲盒/, blindBox],
  [/周边/, museumSet],
  [/摆件|文物/, relic],
  [/手表/, watch],
  [/随机/, knowledgeRandom],
  [/200/, knowledge200],
  [/100/, knowledge100],
] as const;

/**
 * Names that match no pattern, such as "50学识值", get knowledge50.
 */
export const lotteryPrizeAsset = (name: string): string =>
  PICTURES.find(([words]) => words.test(name))?.[1] ?? knowledge50;
