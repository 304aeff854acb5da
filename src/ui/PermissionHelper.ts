import { pages } from "../kernel/PageStack";
import { isInstalled } from "../platform/isInstalled";
import { type PermissionName, permissions } from "../platform/permissions";
import { confirm, inform } from "./confirm";
import { PermissionRationaleDialog } from "./PermissionRationaleDialog";

interface Explanation {
  title: string;
  text: string;
}

const ALL_FILES = {
  title: "文件管理权限",
  text: '应用需要文件管理权限来保存视频文件。请在设置中开启"所有文件访问权限"',
};
const SAVING_REFUSED = {
  title: "存储权限被拒绝",
  text: "应用需要存储权限来保存视频。请在系统设置中手动开启相册或存储权限",
};
const AVATAR = {
  title: "相册（存储）权限",
  text: "请在系统设置中开启相册或存储权限，以便设置个人头像",
};
const AVATAR_RATIONALE = {
  permission: AVATAR.title,
  usedBy: "选择本地图片",
  purpose: "设置个人头像",
};

/** Either of these permissions opens the album. Browsers always grant them, but other platforms may refuse. */
const ALBUM = ["photos", "storage"] as const;

export const PermissionHelper = {
  /** If the system no longer asks for the permission, shows the `explanation`. */
  async requestPermission(permission: PermissionName, explanation?: Explanation): Promise<boolean> {
    let status = await permissions.status(permission);
    if (status === "denied") status = await permissions.request(permission).catch(() => status);
    if (status === "permanentlyDenied" && explanation)
      void PermissionHelper.showSettings(explanation);
    return status === "granted";
  },

  /** Asks for access to the album, to save to it. */
  async checkStoragePermission(): Promise<boolean> {
    if (await isAlbumGranted()) return true;
    for (const permission of ALBUM)
      if (await PermissionHelper.requestPermission(permission)) return true;
    if (await PermissionHelper.requestPermission("manageExternalStorage", ALL_FILES)) return true;
    void PermissionHelper.showSettings(SAVING_REFUSED);
    return false;
  },

  /** Asks for access to the album, for a new avatar or profile background. */
  async ensureGalleryReadWithRationale(): Promise<boolean> {
    const page = pages.top;
    const isShown = () => page?.scope.ended === false;
    const explainRefusal = async () => {
      if ((await isAlbumBlocked()) && isShown()) void PermissionHelper.showSettings(AVATAR);
      return false;
    };

    if (await isAlbumGranted()) return true;
    if (await isAlbumBlocked()) return explainRefusal();
    if (!isShown() || !(await PermissionRationaleDialog.show(AVATAR_RATIONALE))) return false;
    for (const permission of ALBUM)
      if ((await permissions.request(permission)) === "granted") return true;
    return explainRefusal();
  },

  /**
   * Offers to tell where a refused permission can be allowed. A web app can't open the phone's settings
   * itself.
   */
  async showSettings(explanation: Explanation): Promise<void> {
    if (await confirm({ ...explanation, confirmLabel: "去设置" }))
      await inform("在哪里开启", whereSettingsAre());
  },
};

async function isAlbumGranted(): Promise<boolean> {
  const statuses = await Promise.all(ALBUM.map(permissions.status));
  return statuses.includes("granted");
}

async function isAlbumBlocked(): Promise<boolean> {
  const statuses = await Promise.all(ALBUM.map(permissions.status));
  return statuses.includes("permanentlyDenied");
}

function whereSettingsAre(): string {
  return isInstalled()
    ? "长按桌面上的应用图标，打开“应用信息”，在“权限”中选择允许"
    : "点按地址栏左侧的图标，打开“权限”，选择允许";
}
