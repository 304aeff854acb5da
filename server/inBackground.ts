/** A failure is only logged, as an unhandled rejection would end the server. */
export function inBackground(work: () => unknown): void {
  const begin = async () => work();
  begin().catch((error: unknown) => console.error("Work in the background has failed:", error));
}
