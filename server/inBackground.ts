/** Begins what no request waits for. When it fails, that is only told, since it would end the server otherwise. */
export function inBackground(work: () => unknown): void {
  const begin = async () => work();
  begin().catch((error: unknown) => console.error("Work in the background has failed:", error));
}
