/** What each process of `Workers` runs: one job after the other, of those in the file that it is given. */

import { Worker } from "node:worker_threads";

// A signal often reaches the whole group, and the server ends its workers itself.
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => {});

// Without the server, nobody waits for them. In the middle of a job only another thread finds out.
process.on("disconnect", () => process.exit());
const leaveWithServer = `setInterval(() => {
  if (process.ppid !== ${process.ppid}) process.kill(process.pid, "SIGKILL");
}, 1000)`;
new Worker(leaveWithServer, { eval: true }).unref();

const { register } = await import("tsx/esm/api");
register();
const { JOBS } = await import(process.argv[2]);

process.on("message", async ({ name, job }) => {
  try {
    process.send({ result: await JOBS[name](job) });
  } catch (error) {
    // On its way, an error keeps only its text and its stack.
    process.send({ error, details: { ...error } });
  }
  // Node doesn't count the memory of pictures, and would let it pile up.
  gc();
});
