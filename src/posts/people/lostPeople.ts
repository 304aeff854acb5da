import { Broadcast } from "../../kernel/Broadcast";

/** Tells the id of each person who was blocked on this device. Whoever shows their posts lets them go. */
export const lostPeople = new Broadcast<string>();
