declare const decided: unique symbol;
declare const paid: unique symbol;

/** Proof that the user has agreed to something, such as deleting. Its text can serve as a request's `once`. */
export type Decision = string & { readonly [decided]: true };

/** Gives the decision another key. A new one keeps the server from taking the next request for a repeat. */
export const underKey = (_former: Decision, key: string = crypto.randomUUID()) => key as Decision;

/** A decision to spend points or knowledge value: the user has seen the price. */
export type PaidDecision = Decision & { readonly [paid]: true };
