/*
 * Supplies the pool's tests with jobs that answer, refuse, exit or never return.
 */
import { Refusal } from "../Refusal";

export const JOBS = {
  tell: () => process.pid,
  refuse(): never {
    throw new Refusal(422, "看不懂", "unclear", { word: "甲" });
  },
  end(): never {
    process.exit(1);
  },
  hang(): never {
    for (;;);
  },
};
