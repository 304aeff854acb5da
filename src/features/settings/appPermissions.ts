/*
 * Describes the permissions that the permission page shows, in the order of its cards. The
 * controller goes through the same list to read the statuses, so an entry added here is both
 * checked and shown.
 */
import type { PermissionName } from "../../platform/permissions";
import type { IconName } from "../../ui/Icon";

export interface AppPermission {
  /**
   * Also the key of the card and of the status map, so it must not occur twice in the list.
   */
  readonly permission: PermissionName;
  readonly icon: IconName;
  readonly title: string;
  readonly description: string;
  /**
   * Adds a mark to the card. It doesn't change how or when the permission is asked for.
   */
  readonly isRequired?: boolean;
  /**
   * A further note below the description, which the card replaces while the status is restricted.
   */
  readonly inBrowser?: string;
}

export const APP_PERMISSIONS: readonly AppPermission[] = [
  {
    permission: "camera",
    icon: "camera",
    title: "相机权限",
    description: "用于拍摄照片和录制视频",
    isRequired: true,
  },
  {
    permission: "photos",
    icon: "picture",
    title: "相册权限",
    description: "用于选择和保存图片、视频到相册",
    isRequired: true,
    inBrowser: "只会用到您选中的图片和视频",
  },
  {
    permission: "storage",
    icon: "folder",
    title: "存储权限",
    description: "用于读取和保存文件",
    isRequired: true,
    inBrowser: "只会用到您选中的文件",
  },
  {
    permission: "manageExternalStorage",
    icon: "drive",
    title: "外部存储管理",
    description: "用于管理设备存储空间 (Android 11+)",
    inBrowser: "手机空间不足时，草稿和剧本也不会丢",
  },
  {
    permission: "notification",
    icon: "bell",
    title: "通知权限",
    description: "用于发送应用通知",
  },
  {
    permission: "microphone",
    icon: "microphone",
    title: "麦克风权限",
    description: "用于录制音频和语音功能",
  },
];
