import { Broadcast } from "../../kernel/Broadcast";

/** Sends the id of each person blocked in this browser tab. */
export const lostPeople = new Broadcast<string>();
