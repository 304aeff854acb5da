/*
 * Records which account is signed in on which device, and keeps each account's switches for the
 * kinds of push messages. A device reports its tokens when the app starts, and bind() ties them to
 * the account or releases them for a guest. The switches are read and written through the pushes
 * service, which this code shares with the rest of the backend.
 */
import { randomBytes } from "node:crypto";
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { PUSH_KINDS } from "../messages/Pushes";
import { flawed } from "../Refusal";

/**
 * The id names the device, not the account, so one account can have several bindings. Only those
 * made from a push_token carry a vendor.
 */
interface PushBinding {
  readonly id: string;
  readonly accountId: string;
  readonly vendor?: number | undefined;
}

/**
 * The number 3 is missing on purpose of the check below: it lies within the range from 1 to 6, but
 * a token that comes with it is refused.
 */
const VENDORS = [1, 2, 4, 5, 6];

export function pushRoutes(app: FastifyInstance, backend: Backend): void {
  const { pushes } = backend;
  const bindings = backend.store.collection<PushBinding>("push_bindings");
  // Made up at each start, as there is no push service behind this server.
  const credentials = {
    app_id: randomBytes(8).toString("hex"),
    app_key: randomBytes(16).toString("hex"),
    app_secret: randomBytes(16).toString("hex"),
  };

  app.post("/api/v2/home/init", (request) => {
    const visitor = backend.visitor(request);
    const body = new Fields(request.body);
    const cid = body.optionalText("ge_tui_cid", 200);
    const token = body.optionalText("push_token", 500);
    const vendor = body.optionalInteger("vendor", { min: 1, max: 6 });
    if (!cid && !token) throw flawed("neither ge_tui_cid nor push_token");
    // With a token the vendor must be a listed one, and a missing vendor counts as 0, which isn't
    // listed. Without a token there must be no vendor at all.
    if (token ? !VENDORS.includes(vendor ?? 0) : vendor !== undefined)
      throw flawed("push_token and vendor belong together");

    // A device may send both tokens at once and then gets two bindings. The prefix keeps the two
    // kinds of id apart.
    if (cid) bind(`getui:${cid}`, visitor?.id);
    if (token) bind(`${vendor}:${token}`, visitor?.id, vendor);
    return ok();
  });

  app.get("/api/v2/home/ge/tui", () => ok(credentials));

  app.get("/api/v1/user/message/config", (request) => {
    const config_json = pushes.switchesOf(backend.caller(request).id);
    return ok({ user_ge_tui_config: { config_json } });
  });

  app.post("/api/v1/user/message/config/update", (request) => {
    const { id } = backend.caller(request);
    const given = new Fields(request.body).inner("config_json");
    // Builds the full set from the known kinds, so foreign keys are dropped and a switch that
    // wasn't sent is turned on, whatever it was before.
    pushes.change(id, Object.fromEntries(PUSH_KINDS.map((kind) => [kind, given.flag(kind, true)])));
    return ok();
  });

  // The device's id is the key, so another account signing in takes over the binding. For a guest
  // it is deleted, and a device on which somebody signed out no longer belongs to the former
  // account.
  function bind(id: string, accountId: string | undefined, vendor?: number): void {
    if (accountId) bindings.put({ id, accountId, vendor });
    else bindings.delete(id);
  }
}
