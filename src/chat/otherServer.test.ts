import { expect, it } from "vitest";
import { useTestServer } from "../api/testServer";
import type { DmConversation } from "./DmConversation";
import { openDevice } from "./testDevice";

const server = useTestServer({ samples: "people", hasOwnCalls: false });

async function openChat(device: Awaited<ReturnType<typeof openDevice>>, peer: { id: string }) {
  const repository = new device.DmRepository(device.accountId);
  const conversation = repository.conversationWith({ id: peer.id });
  await repository.loadMessages(conversation);
  return { repository, conversation };
}

const shown = ({ messages }: DmConversation) =>
  messages.map(({ content, status }) => `${content} ${status}`);

it("shows each message once and in order, though the server sends no numbers", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const [ofLin, ofChen] = [await openChat(lin, chen), await openChat(chen, lin)];
  const say = ({ repository, conversation }: typeof ofLin, text: string) =>
    repository.sendText(conversation, text);
  await say(ofLin, "好的");
  await say(ofLin, "好的");
  await say(ofChen, "在吗");
  await expect.poll(() => ofLin.conversation.messages.length).toBe(3);
  await say(ofLin, "在");

  const all = ["好的 sent", "好的 sent", "在吗 sent", "在 sent"];
  for (const { conversation } of [ofLin, ofChen])
    await expect.poll(() => shown(conversation)).toEqual(all);
  expect(ofChen.conversation.unreadCount).toBe(3);
  ofChen.repository.markRead(ofChen.conversation);
  expect(ofChen.conversation.unreadCount).toBe(0);

  lin.crash();
  server.pass(10_000);
  const again = await openChat(await openDevice(0), chen);
  expect(shown(again.conversation)).toEqual(all);
  expect(again.repository.conversations).toHaveLength(1);
});
