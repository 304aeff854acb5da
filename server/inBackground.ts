import type { FastifyInstance } from "fastify";

/** A failure is only logged, as an unhandled rejection would end the server. */
export function inBackground(work: () => unknown): void {
  const begin = async () => work();
  begin().catch((error: unknown) => console.error("Work in the background has failed:", error));
}

/** Repeats the work until the server closes. What it uses must have been given to `onClose` before. */
export function repeatInBackground(app: FastifyInstance, everyMs: number, work: () => unknown) {
  const timer = setInterval(() => inBackground(work), everyMs);
  app.addHook("onClose", async () => clearInterval(timer));
}
