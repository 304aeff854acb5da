/*
 * Opens the service dialogs from the gallery with sample data: sharing, daily check-in, too few
 * points and customer support. Each action hands over to the service's own entry point.
 */
import { CheckInPopupDialog } from "../../services/checkIn/CheckInPopupDialog";
import { GUEST_CHECK_IN } from "../../services/checkIn/CheckInController";
import { RechargeInsufficientDialog } from "../../services/payment/RechargeInsufficientDialog";
import { openSupportChat } from "../../services/openSupportChat";
import { ShareBottomSheet } from "../../services/share/ShareBottomSheet";
import type { GalleryGroup } from "./GalleryGroup";

export const Services: GalleryGroup = {
  title: "服务",
  actions: {
    // The id in shared is the last part of the link; keep the two in step when changing the sample
    // activity.
    分享: () =>
      ShareBottomSheet.show({
        title: "春日短剧周",
        description: "用三分钟讲一个关于春天的故事，入选作品上首页。",
        thumbnailUrl: `${window.location.origin}/media/art/spring.svg?w=200&h=200`,
        link: `${window.location.origin}/activity/spring`,
        shared: { id: "spring", type: "activity" },
      }),
    // Passes the guest check-in explicitly.
    每日签到: () => CheckInPopupDialog.show(GUEST_CHECK_IN),
    积分不足: RechargeInsufficientDialog.show,
    联系客服: () => openSupportChat(),
  },
};
