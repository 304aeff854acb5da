import { spawn } from "node:child_process";
import { createServer } from "node:net";
import { installPackages } from "./setup.js";

installPackages();

const port = Number(process.env.PORT || 8080);
if (await isPortTaken()) {
  // Without this check, the page would talk to the other program on this port.
  console.error(`端口 ${port} 已被占用，请用 PORT 换一个。`);
  process.exit(1);
}

const commands = [
  ["--import", "tsx", "--watch-path=server", "server/main.ts"],
  ["node_modules/vite/bin/vite.js"],
];
// The page comes from Vite's port, but the campaign pages' port is 1000 above the server's.
const campaigns = `http://127.0.0.1:${port + 1000}`;
// An empty `WEB_ROOT` keeps the server from serving the last build, and from printing its own address.
const env = { DEV_CALLS: "on", VITE_LINK_ROOTS: campaigns, ...process.env, WEB_ROOT: "" };
const running = commands.map((args) => spawn(process.execPath, args, { env, stdio: "inherit" }));
const stop = () => running.forEach((child) => child.kill());
for (const signal of ["SIGINT", "SIGTERM"]) process.on(signal, stop);
for (const child of running) child.on("exit", stop);

function isPortTaken() {
  return new Promise((resolve) => {
    const probe = createServer();
    probe.once("error", () => resolve(true));
    probe.listen(port, "127.0.0.1", () => probe.close(() => resolve(false)));
  });
}
