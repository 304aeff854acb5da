import { getSupport } from "../api/lottery";
import { segment } from "../api/request";
import { session } from "../api/Session";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { ZelkLogger } from "./ZelkLogger";

/** Leads to a chat with the house; a guest logs in first. */
export async function openSupportChat(failureTip = "未获取到客服信息，请稍后重试"): Promise<void> {
  if (!(await session.login())) return;
  try {
    const { id, name } = await getSupport();
    void pages.open(`/chat/${segment(id)}`, { userName: name });
  } catch (failure) {
    ZelkLogger.e("[Support] 联系客服 /draw/support 请求失败", failure);
    CustomSnackBar.showCenterToast(failureTip);
  }
}
