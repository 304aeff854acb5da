/** Ignores a failure of `work`, for work that nobody waits for and that may fail without harm. */
export function bestEffort(work: Promise<unknown> | undefined): void {
  work?.catch(() => {});
}
