declare const decided: unique symbol;
declare const paid: unique symbol;

/**
 * Shows that somebody has decided on what can't be taken back: calls that offer, publish or delete something
 * take one, and only `src/ui/decide.ts` gives it. It is also the key by which the server knows such a call when
 * it comes again.
 */
export type Decision = string & { readonly [decided]: true };

/** The same decision under another key, for a server that takes no more calls with the first. */
export const underNewKey = (_former: Decision) => crypto.randomUUID() as Decision;

/** The same for what costs points: whoever has decided on it saw the price of that moment. */
export type PaidDecision = Decision & { readonly [paid]: true };
