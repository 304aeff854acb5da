import { beforeEach, expect, it, vi } from "vitest";
import { DmConversation } from "../../../chat/DmConversation";
import { DmRepositories } from "../../../chat/DmRepositories";
import type { DmRepository } from "../../../chat/DmRepository";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ACCOUNT_CHANGED, DmChatController } from "./DmChatController";

vi.mock("../../../chat/DmRepositories", async () => {
  const { observable } = await import("mobx");
  return { DmRepositories: observable({ current: undefined }, {}, { deep: false }) };
});

const fail = () => Promise.reject(new Error("网络中断"));

/** An account with which nothing can be sent, or even kept. */
function someAccount() {
  const conversation = new DmConversation({ id: "peer", name: "阿远", avatar: "" });
  const account = {
    accountId: "me",
    conversationWith: () => conversation,
    loadMessages: () => Promise.resolve(),
    markRead: () => {},
    sendText: vi.fn(fail),
    sendImages: vi.fn(fail),
  };
  return account as typeof account & DmRepository;
}

function openChat(account: DmRepository): DmChatController {
  DmRepositories.current = account;
  const chat = new DmChatController({ peerId: "peer" });
  chat.onOpen();
  return chat;
}

const told = vi.spyOn(CustomSnackBar, "showCenterToast").mockImplementation(() => {});
vi.stubGlobal("addEventListener", () => {});

beforeEach(() => told.mockClear());

it("gives back a text that the device could not even keep", async () => {
  const chat = openChat(someAccount());
  chat.setText(" 别丢了 ");
  const sending = chat.sendText();
  chat.setText("又写了");
  await sending;
  expect(chat.text).toBe("别丢了\n又写了");
  expect(told).toHaveBeenCalledWith("网络中断");
});

it("sends no picture for somebody who signed in while it was chosen", async () => {
  const [account, next] = [someAccount(), someAccount()];
  const chat = openChat(account);
  await chat.sendPictures(async () => {
    DmRepositories.current = next;
    return [new File(["x"], "a.jpg")];
  });
  expect(account.sendImages).not.toHaveBeenCalled();
  expect(next.sendImages).not.toHaveBeenCalled();
  expect(told).toHaveBeenCalledWith(ACCOUNT_CHANGED);
  expect(chat.isExpired).toBe(true);
});
