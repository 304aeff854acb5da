/*
 * Triggers each kind of toast and notice, from a short message to one with an action, plus a link
 * that can't be opened.
 */
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";
import type { GalleryGroup } from "./GalleryGroup";

const LONG = "网络连接失败，请检查网络后重试。如果仍然失败，请稍后再来";

export const Toasts: GalleryGroup = {
  title: "提示",
  actions: {
    短: () => CustomSnackBar.showCenterToast("操作成功"),
    带图标: () => CustomSnackBar.showCenterToast("评论已发布", { icon: "checkCircle" }),
    "长，偏上": () =>
      CustomSnackBar.showCenterToast(LONG, { icon: "warning", verticalFactor: 0.4 }),
    打不开的链接: () => UrlOpen.openUrlWithErrorHandling(`javascript:${"x".repeat(80)}`),
    // The callback runs when the action is tapped, and shows a second toast.
    带操作: () =>
      CustomSnackBar.showWithAction("剧本大纲已生成", "查看对话", () =>
        CustomSnackBar.showCenterToast("已打开对话"),
      ),
    通知: () => CustomSnackBar.showNotice("提示", "页面未找到，已自动返回首页"),
  },
};
