import type { LotteryCarouselItem, LotteryRecord } from "../../api/lottery";

const RANGE = /\d+\s*-\s*\d+/;
const segmenter = new Intl.Segmenter("zh", { granularity: "word" });

/** Such as "2025.03.07 09:05:03", in the phone's time zone. */
export function timeText({ time }: LotteryRecord): string {
  // Swedish dates have the form 2025-03-07.
  return time?.toLocaleString("sv-SE").replaceAll("-", ".") ?? "";
}

export function recordTitle({ prizeType, prizeName, amount }: LotteryRecord): string {
  return `抽中${prizeType === "virtual" && amount > 0 ? `${amount}学识值` : prizeName}`;
}

/** Leaves out the range of a random prize, such as "10 - 50". */
export function winnerLine({ nickname, prizeName }: LotteryCarouselItem): string {
  return `恭喜${displayNickname(nickname)}获得${prizeName.replace(RANGE, "").trim()}`;
}

/** 沈知夏 becomes 沈*夏. */
export function displayNickname(nickname: string): string {
  const name = nickname.trim();
  if (name.length <= 2 || name.includes("*")) return name;
  const characters = [...name];
  return [characters[0], "*".repeat(characters.length - 2), characters.at(-1)].join("");
}

/** The parts of a text between which a line may break. Browsers take 博物馆 for two words, 博物 and 馆. */
export function wordsOf(text: string): string[] {
  const words = [""];
  for (const { segment } of segmenter.segment(text))
    if (/^\p{Script=Han}{2}/u.test(segment)) words.push(segment);
    else words[words.length - 1] += segment;
  return words;
}
