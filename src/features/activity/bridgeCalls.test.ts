/*
 * Pins the exact codes and messages that a web page gets for calls without their required
 * parameters and for an unknown method.
 */
import { expect, it } from "vitest";
import { RecordReader } from "../../kernel/RecordReader";
import { answerCall, type Caller } from "./bridgeCalls";

/**
 * The cases fail before they need anything from the caller, so blank values will do.
 */
const caller: Caller = {
  title: "",
  address: "",
  targetId: "",
  isOpen: () => true,
  close: () => {},
};

it.each([
  ["app.openPage", "NATIVE_ERROR", "Exception: link is required for app.openPage"],
  ["video.openDetail", "NATIVE_ERROR", "Exception: postId is required for video.openDetail"],
  ["share.post", "INVALID_PARAMS", "postId is required for share.post"],
  ["foo.bar", "NO_METHOD", "unknown method: foo.bar"],
])("tells a page in fixed words what is wrong with its %s", async (method, code, message) => {
  // An empty record stands for a call without parameters.
  const { reply } = await answerCall(method, new RecordReader({}), caller);
  expect(reply).toEqual({ ok: false, code, message });
});
