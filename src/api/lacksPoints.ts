import { ApiError } from "./ApiError";

const WORDS = /积分不足|积分不够|余额不足|insufficient/;

export const lacksPoints = (failure: unknown): boolean =>
  failure instanceof ApiError && WORDS.test(failure.message);
