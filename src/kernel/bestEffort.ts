/** For work that may fail without harm: nobody waits for it, and nothing is said when it fails. */
export function bestEffort(work: Promise<unknown> | undefined): void {
  work?.catch(() => {});
}
