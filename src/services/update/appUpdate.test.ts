/*
 * Follows an update from the release the test server announces to the dialog or toast that
 * results, then tests the controller and the link check directly. Toasts and overlays are spied
 * on, so an outcome shows in which of the two was called.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { type AppUpdateInfo, fetchUpdateInfo } from "../../api/version";
import { environment } from "../../api/environment";
import { useTestServer } from "../../api/testServer";
import { pages } from "../../kernel/PageStack";
import { packageInfo } from "../../platform/packageInfo";
import { writeSetting } from "../../storage/settings";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { openPackage, UpdateController } from "./UpdateController";
import { appUpdate } from "./appUpdate";

const server = useTestServer({ samples: "none" });
const toast = vi.spyOn(CustomSnackBar, "showCenterToast");
/**
 * No dialog really opens, so none stays on top and keeps a later offer waiting.
 */
const overlay = vi.spyOn(pages, "openOverlay").mockResolvedValue(undefined);

beforeEach(async () => {
  await writeSetting("privacyAccepted", true);
  packageInfo.buildNumber = "119";
  // This forgets the recorded calls but keeps the mocked answer of `openOverlay`.
  vi.clearAllMocks();
});

/**
 * The link is sent with backticks around it and a space behind it, which the parsed info must not
 * contain.
 */
const announce = (version_code: number) =>
  fetch(`${environment.apiRootUrl}/dev/release`, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: JSON.stringify({
      version_name: "2.0",
      version_code,
      download_url: "`https://a.test/n.apk` ",
    }),
  });

it("offers a newer build, and only that", async () => {
  // The same number as the installed build, so it isn't newer.
  await announce(119);
  await appUpdate.checkQuietly();
  await appUpdate.check();
  expect(toast).toHaveBeenLastCalledWith("当前已是最新版本");
  expect(overlay).not.toHaveBeenCalled();

  await announce(120);
  await appUpdate.checkQuietly();
  expect(overlay).toHaveBeenCalledOnce();
  expect((await fetchUpdateInfo()).downloadUrl).toBe("https://a.test/n.apk");
});

it("doesn't call the app up to date after a failed check", async () => {
  await server.fail({ path: "/api/v1/version/info", status: 500 });
  await appUpdate.check();
  expect(toast).toHaveBeenLastCalledWith("检查更新失败，请稍后重试");
});

it("lets people close the dialog after a forced update has failed", async () => {
  const update = new UpdateController({
    forceUpdate: true,
    downloadUrl: "file:///n.apk",
  } as AppUpdateInfo);
  expect(update.mayBeRefused).toBe(false);
  // "file:" is neither https nor a store's scheme, so the attempt fails without any download.
  await update.startUpdate();
  expect(toast).toHaveBeenLastCalledWith("无法打开下载链接");
  expect(update.mayBeRefused).toBe(true);
});

// The first three are refused for their scheme, the last because it is no absolute URL.
it.each(["http://a.test/n.apk", "javascript:alert(1)", "intent://x", "n.apk"])(
  "installs nothing from %s",
  (url) => expect(openPackage(url)).toBe(false),
);
