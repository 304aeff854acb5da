/*
 * Checks when the chat controller refuses to send: a text over the limit stays in the field, and
 * pictures chosen across a change of account go to neither account. The current repository is
 * mocked as an observable that the tests can swap, and a fake account records what is sent.
 */
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { DmConversation } from "../../../chat/DmConversation";
import { DmRepositories } from "../../../chat/DmRepositories";
import type { DmRepository } from "../../../chat/DmRepository";
import { GStorage } from "../../../storage/GStorage";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ACCOUNT_CHANGED, DmChatController } from "./DmChatController";

vi.mock("../../../chat/DmRepositories", async () => {
  // The mock is hoisted above the imports, so its factory has to import mobx itself. Without deep
  // conversion the holder keeps the very account object assigned to it.
  const { observable } = await import("mobx");
  return { DmRepositories: observable({ current: undefined }, {}, { deep: false }) };
});

function someAccount() {
  const conversation = new DmConversation({ id: "peer", name: "阿远", avatar: "" });
  const account = {
    accountId: "me",
    conversationWith: () => conversation,
    loadMessages: () => Promise.resolve(),
    markRead: () => {},
    sendText: vi.fn(async () => {}),
    sendImages: vi.fn(async () => {}),
  };
  return account as typeof account & DmRepository;
}

function openChat(account: DmRepository): DmChatController {
  DmRepositories.current = account;
  const chat = new DmChatController({ peerId: "peer" });
  // An account is already present, so the chat begins within this call and can send as soon as it
  // returns.
  chat.onOpen();
  return chat;
}

const told = vi.spyOn(CustomSnackBar, "showCenterToast").mockImplementation(() => {});
// Opening the chat listens for "online" on the global object; here that does nothing.
vi.stubGlobal("addEventListener", () => {});

beforeAll(() => GStorage.init());

beforeEach(() => told.mockClear());

it("leaves a text in the field if it is too long for the server", async () => {
  const account = someAccount();
  const chat = openChat(account);
  const text = "长".repeat(2001);
  chat.setText(text);
  await chat.sendText();
  expect(chat.text).toBe(text);
  expect(told).toHaveBeenCalledWith("内容过长，请精简后重试");
  // Dropping one of 2001 characters leaves 2000. The two spaces around them don't count, since the
  // text is trimmed before it is measured.
  chat.setText(` ${text.slice(1)} `);
  await chat.sendText();
  expect(chat.text).toBe("");
  expect(account.sendText).toHaveBeenCalledExactlyOnceWith(expect.anything(), text.slice(1));
});

it("sends no picture if another account has signed in while it was being chosen", async () => {
  const [account, next] = [someAccount(), someAccount()];
  const chat = openChat(account);
  await chat.sendPictures(async () => {
    // The swap happens after the first check of the account, so the check that follows the choice
    // has to notice it.
    DmRepositories.current = next;
    return [new File(["x"], "a.jpg")];
  });
  expect(account.sendImages).not.toHaveBeenCalled();
  expect(next.sendImages).not.toHaveBeenCalled();
  expect(told).toHaveBeenCalledWith(ACCOUNT_CHANGED);
  expect(chat.isExpired).toBe(true);
});
