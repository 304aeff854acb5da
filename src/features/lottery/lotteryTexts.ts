import type { LotteryCarouselItem, LotteryRecord } from "../../api/lottery";

const RANGE = /\d+\s*-\s*\d+/;

/** Such as "2025.03.07 09:05:03", in the person's own time. */
export function timeText({ time }: LotteryRecord): string {
  // Sweden writes dates the ISO way.
  return time?.toLocaleString("sv-SE").replaceAll("-", ".") ?? "";
}

export function recordTitle({ prizeType, prizeName, amount }: LotteryRecord): string {
  return `抽中${prizeType === "virtual" && amount > 0 ? `${amount}学识值` : prizeName}`;
}

/** A winner's line on the lottery page. What a random prize might have given is left out. */
export function winnerLine({ nickname, prizeName }: LotteryCarouselItem): string {
  return `恭喜${displayNickname(nickname)}获得${prizeName.replace(RANGE, "").trim()}`;
}

/** Leaves the first and the last character of a name to be seen. */
export function displayNickname(nickname: string): string {
  const name = nickname.trim();
  if (name.length <= 2 || name.includes("*")) return name;
  const characters = [...name];
  return [characters[0], "*".repeat(characters.length - 2), characters.at(-1)].join("");
}
