/*
 * Makes a decision for tests from the given key or a random one.
 */
import type { PaidDecision } from "../kernel/Decision";

export const decided = (key: string = crypto.randomUUID()) => key as PaidDecision;
