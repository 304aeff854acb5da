/*
 * Checks how errors of many kinds are sorted, by the two questions the upload code asks: is the
 * network to blame, and should a retry be offered?
 */
import { expect, it } from "vitest";
import { ApiError, NetworkError } from "../api/ApiError";
import { LocalFileError } from "./LocalFileError";
import {
  isNetworkRelatedUploadError,
  shouldShowVideoUploadRetryOverlay,
  StorageError,
} from "./uploadErrors";

// The last two columns are the expected answers, in that order. The missing file and the missing
// bucket have "network" in their messages to show that the class of an error counts before its
// text.
it.each([
  ["a missing file", new LocalFileError("network file is gone"), false, false],
  ["a cancelled request", new DOMException("网络不可用", "AbortError"), true, true],
  ["a time-out", AbortSignal.abort(new DOMException("", "TimeoutError")).reason, true, true],
  ["no connection, in Chrome", new TypeError("Failed to fetch"), true, true],
  ["a fault in the code", new TypeError("undefined is not a function"), false, false],
  ["an API without an answer", new NetworkError("无法连接服务器"), true, true],
  ["an API that refuses", new ApiError("请求失败: 500", 500), false, true],
  ["expired credentials", new StorageError("", "AccessDenied"), true, true],
  ["a missing bucket", new StorageError("network", "NoSuchBucket"), false, true],
  ["a lost connection, known only by its text", new Error("Connection reset by peer"), true, true],
  ["a text", "网络异常", true, true],
  ["nothing", undefined, false, false],
])("%s", (_, error, isNetwork, offersRetry) => {
  expect(isNetworkRelatedUploadError(error)).toBe(isNetwork);
  expect(shouldShowVideoUploadRetryOverlay(error)).toBe(offersRetry);
});
