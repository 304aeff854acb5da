/*
 * Lists sample dialogs and sheets as buttons for the gallery. Each entry is a function called on
 * tap, and whatever it returns or resolves to goes back to the gallery page, which shows any
 * result other than undefined as a toast.
 */
import { useState } from "react";
import { pages } from "../../kernel/PageStack";
import { BottomSheet } from "../../ui/BottomSheet";
import { confirm, inform } from "../../ui/confirm";
import { InputDialog } from "../../ui/InputDialog";
import { PermissionHelper } from "../../ui/PermissionHelper";
import { PermissionRationaleDialog } from "../../ui/PermissionRationaleDialog";
import { SearchHistoryDeleteDialog } from "../../ui/SearchHistoryDeleteDialog";
import { showLoading } from "../../ui/showLoading";
import { Slider } from "../../ui/Slider";
import { UnfollowConfirmDialog } from "../../ui/UnfollowConfirmDialog";
import type { GalleryGroup } from "./GalleryGroup";

/**
 * Delay before the sample loading view is closed. showLoading runs at once and returns the
 * function that setTimeout calls 2000 ms later; void drops the timer's id, which would otherwise
 * be shown as a result.
 */
const LOADING_MS = 2000;

export const Dialogs: GalleryGroup = {
  title: "对话框",
  actions: {
    确认: () =>
      confirm({
        title: "拉黑用户",
        text: "拉黑后将不再看到该用户发布的内容\n是否拉黑?",
        confirmLabel: "确定",
      }),
    "确认，一句话": UnfollowConfirmDialog.show,
    "确认，一句长话": SearchHistoryDeleteDialog.show,
    告知: () => inform("支付结果", "订单已提交，积分到账后会通知你"),
    输入: () => InputDialog.show({ title: "剧本详情入口", hint: "请输入剧本ID" }),
    权限说明: () =>
      PermissionRationaleDialog.show({
        permission: "相册（存储）权限",
        usedBy: "选择本地图片",
        purpose: "设置个人头像",
      }),
    权限被拒绝: () =>
      PermissionHelper.showSettings({
        title: "相机权限",
        text: "应用需要相机权限来拍摄照片和录制视频",
      }),
    "加载中，两秒": () => void setTimeout(showLoading("正在清除..."), LOADING_MS),
    底部面板: () => pages.openOverlay(<SampleSheet />),
  },
};

/**
 * Keeps its own count, so every opening starts again at 4, within the slider's range of 1 to 8.
 */
function SampleSheet() {
  const [count, setCount] = useState(4);
  return (
    <BottomSheet label="图片数量">
      <div style={{ padding: "24px 24px 48px", background: "var(--surface)" }}>
        图片数量 {count}，向下拖动即可关闭
        <Slider label="图片数量" min={1} max={8} value={count} onChange={setCount} />
      </div>
    </BottomSheet>
  );
}
