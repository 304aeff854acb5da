import { session } from "../api/Session";

/**
 * How far each video was watched, in seconds, by post. Whoever stops showing a video writes it down, so
 * that another page, or the same one later, can go on from there.
 */
export const lastPositions = new Map<string, number>();
session.onPersonChange(() => lastPositions.clear());
