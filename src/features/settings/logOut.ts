import { session } from "../../api/Session";
import { countOutgoing } from "../../chat/countOutgoing";
import { OneAtATime } from "../../kernel/OneAtATime";
import { pages } from "../../kernel/PageStack";
import { isPublishing } from "../../posts/publish/PublishTask";
import { unsentWords } from "../../saved/unsentWords";
import { confirm } from "../../ui/confirm";
import { lossOnPages } from "../../ui/form/askToLeave";

const loggingOut = new OneAtATime();

/** Asks first, and names what signing out deletes from this device. */
export const logOut = () =>
  loggingOut.run(async () => {
    const { id } = session.currentUser!;
    const title = "确定要退出登录？";
    if (!(await confirm({ title, text: await whatBecomesOf(id), confirmLabel: "确定退出" })))
      return;
    await session.logout();
    pages.reset("/login");
  });

async function whatBecomesOf(accountId: string): Promise<string> {
  const [messages, writings] = [await countOutgoing(accountId), unsentWords.count(accountId)];
  const unsent = [
    messages > 0 && `${messages} 条消息`,
    writings > 0 && `${writings} 处写到一半的内容`,
  ].filter(Boolean);
  return [
    unsent.length > 0 && `还有 ${unsent.join("和")}没有发出，退出后会被删除。`,
    lossOnPages(),
    isPublishing() && "没发布完的作品会留到你下次登录。",
  ]
    .filter(Boolean)
    .join("\n");
}
