/*
 * Opens the share sheet for a person's profile. Empty fields count as missing: the app's name
 * replaces the name, a set phrase the bio, and the picture is left out.
 */
import { environment } from "../../../api/environment";
import type { KnownPerson } from "../../../api/Person";
import { segment } from "../../../api/request";
import { S } from "../../../i18n/S";
import { type ShareAction, ShareBottomSheet } from "../../../services/share/ShareBottomSheet";

export function shareProfile(
  { id, name, bio, avatarUrl }: KnownPerson,
  actions?: readonly ShareAction[],
): Promise<void> {
  const item = {
    title: name || S.appName,
    description: bio || "快来看看TA的主页～",
    thumbnailUrl: avatarUrl || undefined,
    link: `${environment.h5MobileBaseUrl}/#/user/${segment(id)}`,
    shared: { id, type: "person" },
  } as const;
  return ShareBottomSheet.show(item, actions);
}
