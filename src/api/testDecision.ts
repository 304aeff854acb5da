import type { PaidDecision } from "../kernel/Decision";

/** A decision for tests, where no dialog asks for one. */
export const decided = (key: string = crypto.randomUUID()) => key as PaidDecision;
