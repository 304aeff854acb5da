import type { PaidDecision } from "../kernel/Decision";

/** For tests, where nobody is there to be asked. */
export const decided = (key: string = crypto.randomUUID()) => key as PaidDecision;
