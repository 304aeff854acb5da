/*
 * Opens the chat with a conversation's person, passing name and avatar along.
 */
import { chatPage } from "../../services/chatPage";
import type { DmConversation } from "../DmConversation";

export function openChat({ peer }: DmConversation): void {
  void chatPage.open({ peerId: peer.id, name: peer.name, avatar: peer.avatar });
}
