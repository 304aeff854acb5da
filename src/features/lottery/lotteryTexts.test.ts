/*
 * Checks the texts for records and winners, and where prize names may break.
 */
import { expect, it } from "vitest";
import { displayNickname, recordTitle, timeText, winnerLine, wordsOf } from "./lotteryTexts";

it("formats records and winners", () => {
  // Month 2 is March. The time is local, as is the text of timeText().
  const time = new Date(2025, 2, 7, 9, 5, 3);
  const record = {
    id: "",
    prizeName: "随机学识值",
    prizeType: "virtual",
    time,
    amount: 50,
  } as const;
  expect(timeText(record)).toBe("2025.03.07 09:05:03");
  expect(recordTitle(record)).toBe("抽中50学识值");
  expect(recordTitle({ ...record, amount: 0 })).toBe("抽中随机学识值");
  // Emoji count as one character each, and a name with a star stays as it is.
  expect(["陈屿", " abc ", "星河漫步", "a*bc", "🌊海边🌙"].map(displayNickname)).toEqual([
    "陈屿",
    "a*c",
    "星**步",
    "a*bc",
    "🌊**🌙",
  ]);
  expect(winnerLine({ nickname: "陈屿", prizeName: "10 - 50随机学识值" })).toBe(
    "恭喜陈屿获得随机学识值",
  );
});

// The bars mark the expected breaks and are removed from the input.
it.each(["一套|博物馆|联名|周边", "文物复刻摆件", "苹果AirPods|耳机", "10-50|随机|学识值"])(
  "breaks lines only between words: %s",
  (name) => expect(wordsOf(name.replaceAll("|", "")).filter(Boolean).join("|")).toBe(name),
);
