import { Worker } from "node:worker_threads";

// Ignores these signals, as they often reach the whole process group. The server ends its workers itself.
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => {});

// Ends this process when the server has gone. While a job blocks this thread, only another can notice that.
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
    // Between processes, an error loses fields such as `status`, so they are sent separately.
    process.send({ error, details: { ...error } });
  }
  // Collects garbage after each job, as Node doesn't count the memory of pictures.
  gc();
});
