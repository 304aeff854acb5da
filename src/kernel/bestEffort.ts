/**
 * Lets work go on unawaited: a rejection is swallowed instead of being reported as unhandled, and
 * `undefined` is accepted.
 */
export function bestEffort(work: Promise<unknown> | undefined): void {
  work?.catch(() => {});
}
