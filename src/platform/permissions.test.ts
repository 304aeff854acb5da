import { afterEach, expect, it, vi } from "vitest";
import { permissions } from "./permissions";

afterEach(() => vi.unstubAllGlobals());

/** A browser that has a camera, unless told otherwise, and whose person was asked before. */
function useBrowser(
  state: PermissionState,
  getUserMedia?: () => Promise<unknown>,
  kind = "videoinput",
) {
  vi.stubGlobal("navigator", {
    permissions: { query: async () => ({ state }) },
    mediaDevices: { enumerateDevices: async () => [{ kind }], getUserMedia },
  });
}

const fail = (name: string) => () => Promise.reject(new DOMException("", name));

it.each([
  ["prompt", "videoinput", "denied"],
  ["denied", "videoinput", "permanentlyDenied"],
  ["granted", "videoinput", "granted"],
  ["granted", "audioinput", "restricted"],
] as const)("tells of %s with a device for %s as %s", async (state, kind, status) => {
  useBrowser(state, undefined, kind);
  expect(await permissions.status("camera")).toBe(status);
});

it("tells a refusal from a camera that can't be had right now", async () => {
  useBrowser("denied", fail("NotAllowedError"));
  expect(await permissions.request("camera")).toBe("permanentlyDenied");
  useBrowser("prompt", fail("NotReadableError"));
  await expect(permissions.request("camera")).rejects.toThrow();
});
