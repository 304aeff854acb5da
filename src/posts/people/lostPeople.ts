import { Broadcast } from "../../kernel/Broadcast";

/** Sends the id of each person blocked in this browser tab, so that lists can remove the person's posts. */
export const lostPeople = new Broadcast<string>();
