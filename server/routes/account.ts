/*
 * Lets signed-in people change their profile, block somebody, share and ask for the deletion of
 * their account. Handlers resolve the caller, read the body through `Fields`, and only write once
 * the fields they need have been accepted. A profile change is gathered as a partial account from
 * small pieces, each empty if its field wasn't sent, and then stored by one `accounts.change`.
 */
import { createHash } from "node:crypto";
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { checkImageUrls } from "../media/checkImageUrls";
import { checkName, NAME_LIMIT_UNITS } from "../people/profileRules";
import { countCharacters } from "../posts/countCharacters";
import { Refusal } from "../Refusal";

const RENAME_MS = 7 * 24 * 60 * 60_000;
const LONGEST_URL = 2000;
const LONGEST_BIO = 200;

export function accountRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, clock, relations } = backend;

  app.post("/api/v1/user/change", (request) => {
    const account = backend.caller(request);
    const body = new Fields(request.body);
    const name =
      body.optionalText("name", NAME_LIMIT_UNITS) ??
      body.optionalText("user_name", NAME_LIMIT_UNITS);
    // Both spreads are evaluated before `change` runs, so a refused name also keeps the new
    // picture from being stored. An absent name spreads `false`, which adds nothing.
    accounts.change(account, {
      ...(name !== undefined && renamed(account, name.trim())),
      ...pictureIn(body, "user_head_url", "avatarUrl"),
    });
    return ok();
  });

  app.post("/api/v1/user/update/info", (request) => {
    const account = backend.caller(request);
    const body = new Fields(request.body);
    // The limit of 5000 bounds the raw text. The limit that people notice is the one below, in
    // characters and after trimming.
    const bio = body.optionalText("user_bio", 5000)?.trim();
    if (bio && countCharacters(bio) > LONGEST_BIO) throw new Refusal(400, "签名过长");
    const region = body.optionalText("ip_address", 50);
    // A bio that is empty after trimming is still stored and so clears the old one, while an empty
    // region changes nothing.
    accounts.change(account, {
      ...(bio !== undefined && { bio }),
      ...(region && { region }),
      ...pictureIn(body, "user_back_url", "backgroundUrl"),
    });
    return ok();
  });

  app.post("/api/v1/user/block", (request) => {
    const { id } = backend.caller(request);
    const blockedId = new Fields(request.body).text("r_user_id", 64);
    if (blockedId === id) throw new Refusal(400, "不能拉黑自己");
    if (!accounts.get(blockedId)) throw new Refusal(404, "该用户不存在");
    relations.block(id, blockedId);
    return ok();
  });

  // Stores nothing: it checks the two fields and returns them with the sender's id and code.
  app.post("/api/v1/user/share", (request) => {
    const account = backend.caller(request);
    const body = new Fields(request.body);
    return ok({
      user_id: account.id,
      user_code: inviteCodeOf(account),
      share_id: body.text("share_id", 100),
      share_type: body.integer("share_type", { min: 1, max: 100 }),
    });
  });

  /** Ends all logins and refuses new ones. Nothing is deleted. */
  app.post("/api/v1/user/delete", (request) => {
    const account = backend.caller(request);
    accounts.change(account, { deletionAskedAt: clock() });
    backend.signOutEverywhere(account.id);
    return ok();
  });

  // Sending the current name again gives no change, so it neither fails nor starts the seven days
  // anew. That matters as a client may send the name along with a new picture.
  function renamed(account: Account, name: string): Partial<Account> {
    if (name === account.name) return {};
    checkName(name);
    // Without an earlier renaming the difference is `Infinity`, so the first one passes at once.
    if (clock() - (account.renamedAt ?? -Infinity) < RENAME_MS)
      throw new Refusal(400, "7天内仅可修改一次名字");
    return { name, renamedAt: clock() };
  }
}

/** An empty address leaves the picture as it is. */
function pictureIn(body: Fields, name: string, field: "avatarUrl" | "backgroundUrl") {
  const url = body.optionalText(name, LONGEST_URL);
  if (!url) return {};
  checkImageUrls([url]);
  return { [field]: url };
}

/** The code in shared links. */
function inviteCodeOf({ id }: Account): string {
  // Derived from the id alone, so an account has the same code at each call and none needs to be
  // stored.
  return createHash("sha256").update(id).digest("hex").slice(0, 8).toUpperCase();
}
