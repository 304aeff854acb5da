/*
 * Checks the wording if a change fails and looking for its outcome fails too. A change may be
 * called unsent only if no attempt could have reached the server.
 */
import { expect, it, vi } from "vitest";
import { NetworkError, OfflineError } from "./ApiError";
import { deleteSurely } from "./deleteSurely";
import { markSurely } from "./markSurely";

const LOST = new NetworkError("无法连接服务器，请检查网络");
const OFFLINE = new OfflineError("无法连接服务器，请检查网络");
const look = () => Promise.reject(OFFLINE);

it.each([
  ["wasn't sent", [OFFLINE], "操作失败，请检查网络"],
  ["may have taken effect", [LOST], "未能确认是否成功，请检查网络后重试"],
  [
    "may have taken effect before the network went",
    [LOST, OFFLINE],
    "未能确认是否成功，请检查网络后重试",
  ],
])("says that a change %s", async (_, failures, text) => {
  // The first failure is used once and the last for all later calls, so `[LOST, OFFLINE]` plays a
  // lost reply followed by retries without a network.
  const act = vi.fn<() => Promise<never>>().mockRejectedValue(failures.at(-1));
  act.mockRejectedValueOnce(failures[0]);
  await expect(deleteSurely(act, look)).rejects.toThrow(text);
  if (failures.length === 1) await expect(markSurely(true, act, look)).rejects.toThrow(text);
});
