import { existsSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { campaignPort, createCampaignServer } from "./campaigns/createCampaignServer";
import { createServer, type ServerOptions } from "./createServer";
import { isFull } from "./Refusal";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "./sample/people";

const port = Number(process.env.PORT || 8080);
const host = process.env.HOST || "127.0.0.1";
const built = process.env.WEB_ROOT ?? fileURLToPath(new URL("../dist", import.meta.url));
const hasPage = existsSync(built);

const trustedProxy = process.env.TRUSTED_PROXY || undefined;
/** Whether nobody reaches the server from elsewhere. The `/dev` calls open any account. */
const isLocal = /^(127\.0\.0\.1|::1|localhost)$/.test(host) && !trustedProxy;
const hasDevCalls = process.env.DEV_CALLS === "on" && isLocal;

const options: ServerOptions = {
  hasDevCalls,
  hasSampleLogins: isLocal,
  hasOwnCalls: process.env.OWN_CALLS !== "off",
  trustedProxy,
  dataDir: process.env.DATA_DIR || ".data",
  // The browser tests ask for all their SMS codes from one IP address.
  ...(hasDevCalls && { codesPerHour: Infinity }),
  ...(hasPage && { webRoot: built }),
  onSms: (phone, code) => console.log(`短信 ${phone}：验证码 ${code}`),
};
const app = open();
const campaigns = createCampaignServer(app);
const started = start();

let stopping: Promise<unknown> | undefined;
// A signal may arrive while the server starts, and a second time when the parent process passes it on.
for (const signal of ["SIGINT", "SIGTERM"] as const)
  process.on(signal, () => void (stopping ??= started.then(stop)));

async function start() {
  try {
    const address = await app.listen({ port, host });
    const password = isLocal ? `  ${SAMPLE_PASSWORD}` : "";
    const people = SAMPLE_PEOPLE.map(({ phone, name }) => `  ${phone}${password}  ${name}`);
    console.log(
      [
        "",
        ...(hasPage ? [`  ${address}`, ""] : []),
        isLocal ? "  示例账号（手机号、密码）" : "  示例账号（用验证码登录，验证码显示在这里）",
        ...people,
        "",
      ].join("\n"),
    );
  } catch (error) {
    const isTaken = error instanceof Error && "code" in error && error.code === "EADDRINUSE";
    console.error(isTaken ? `端口 ${port} 已被占用，请用 PORT 换一个。` : `无法启动：${error}`);
    process.exitCode = 1;
    return app.close();
  }
  await campaigns
    .listen({ port: campaignPort(port), host })
    .catch(() => console.warn(`端口 ${campaignPort(port)} 已被占用，活动页面暂时打不开。`));
}

function stop() {
  return Promise.all([campaigns.close(), app.close()]);
}

function open() {
  try {
    return createServer(options);
  } catch (error) {
    // An error with a `cause` has a message that tells the operator what to do.
    const isClear = error instanceof Error && error.cause;
    if (isFull(error)) console.error(`无法启动：${options.dataDir} 所在的磁盘没有空间了。`);
    else console.error(isClear ? error.message : error);
    process.exit(1);
  }
}
