/*
 * Makes the path of a chat from the peer's id alone; the name and picture are optional and stay
 * out of the address.
 */
import { segment } from "../api/request";
import { Destination } from "../kernel/Destination";

export interface ChatVisit {
  readonly peerId: string;
  readonly name?: string | undefined;
  readonly avatar?: string | undefined;
}

export const chatPage = new Destination<ChatVisit>(({ peerId }) => `/chat/${segment(peerId)}`);
