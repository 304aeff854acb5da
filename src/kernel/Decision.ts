declare const decided: unique symbol;
declare const paid: unique symbol;

/**
 * Proof that the user has agreed to something that can't be taken back. Calls that offer, publish or delete
 * demand one, and only `src/ui/decide.ts` creates them. The server also uses its text as a key, to recognise
 * a call that is sent again.
 */
export type Decision = string & { readonly [decided]: true };

/** Gives the decision a new key, for a server that has already used up the former one. */
export const underNewKey = (_former: Decision) => crypto.randomUUID() as Decision;

/** A decision to spend points: the user has seen the price that they pay. */
export type PaidDecision = Decision & { readonly [paid]: true };
