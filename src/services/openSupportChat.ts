/*
 * Asks the server for a support contact and opens a chat with them, once the person is signed in.
 * Requests run through `openingSupportChat`, and a failure is logged and shown as a toast.
 */
import { getSupport } from "../api/lottery";
import { session } from "../api/Session";
import { OneAtATime } from "../kernel/OneAtATime";
import { pages } from "../kernel/PageStack";
import { CustomSnackBar } from "../ui/CustomSnackBar";
import { chatPage } from "./chatPage";
import { devLog } from "./devLog";

export const openingSupportChat = new OneAtATime();

export async function openSupportChat(failureTip = "未获取到客服信息，请稍后重试"): Promise<void> {
  if (await session.login()) await openingSupportChat.run(() => open(failureTip));
}

async function open(failureTip: string): Promise<void> {
  // Remembered so that a late answer doesn't open the chat over another page the person has moved
  // to meanwhile.
  const page = pages.top;
  try {
    const { id, name } = await getSupport();
    if (pages.top === page) void chatPage.open({ peerId: id, name });
  } catch (failure) {
    devLog.error("[Support] 联系客服 /draw/support 请求失败", failure);
    CustomSnackBar.showCenterToast(failureTip);
  }
}
