/*
 * Installs and builds what is out of date, then runs the server and exits with its code.
 */
import { spawn } from "node:child_process";
import { build } from "./build.js";
import { installPackages } from "./setup.js";

installPackages();
build();

const server = spawn(process.execPath, ["--import", "tsx", "server/main.ts"], {
  stdio: "inherit",
});
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, () => server.kill(signal));
// A server ended by a signal has no code.
server.on("exit", (code) => process.exit(code ?? 0));
