/*
 * Checks how the browser's permission states and its refusals to open a device turn into the app's
 * own statuses. Each test replaces `navigator` with an imitation, which is removed afterwards.
 */
import { afterEach, expect, it, vi } from "vitest";
import { permissions } from "./permissions";

afterEach(() => vi.unstubAllGlobals());

/** Imitates a browser with one device. */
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

/**
 * Returns a function, so that the rejected promise arises only when the code under test asks for
 * the device.
 */
const fail = (name: string) => () => Promise.reject(new DOMException("", name));

// In the last row the permission is granted, but the only device is a microphone. The answer is
// "restricted" because `status` looks for the device first.
it.each([
  ["prompt", "videoinput", "denied"],
  ["denied", "videoinput", "permanentlyDenied"],
  ["granted", "videoinput", "granted"],
  ["granted", "audioinput", "restricted"],
] as const)('reports "%s" with a device of the kind %s as "%s"', async (state, kind, status) => {
  useBrowser(state, undefined, kind);
  expect(await permissions.status("camera")).toBe(status);
});

it("tells a refusal from a camera that is in use", async () => {
  // The refusal itself only gives false. `request` then asks `status`, where the state "denied"
  // becomes "permanentlyDenied".
  useBrowser("denied", fail("NotAllowedError"));
  expect(await permissions.request("camera")).toBe("permanentlyDenied");
  useBrowser("prompt", fail("NotReadableError"));
  await expect(permissions.request("camera")).rejects.toThrow();
});
