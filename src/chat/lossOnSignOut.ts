/*
 * Builds the warning about what signing out would delete or leave unfinished, one line for each
 * matter. It is empty if there is nothing to tell.
 */
import { isPublishing } from "../posts/publish/PublishTask";
import { unsentWords } from "../saved/unsentWords";
import { lossOnPages } from "../ui/form/askToLeave";
import { countOutgoing } from "./countOutgoing";

export async function lossOnSignOut(accountId: string): Promise<string> {
  const [messages, writings] = [await countOutgoing(accountId), unsentWords.count(accountId)];
  // Counts of 0 give false and drop out, so "和" joins only two real entries.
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
