/*
 * Connects the object storage to the server and hands out the temporary keys with which clients
 * upload to it. One `TemporaryKeys` is shared by the route that issues keys and by `objectRoutes`,
 * which receives the uploads, so both must get the same instance. Expired references and hidden
 * files are cleared at intervals while the server runs.
 */
import { randomUUID } from "node:crypto";
import { extname } from "node:path";
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { chinaDay } from "../economy/chinaTime";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { repeatInBackground } from "../inBackground";
import { ownMedia } from "../media/ownMedia";
import { objectRoutes } from "../storage/objectRoutes";
import { BUCKET, ENDPOINT, folderOf, urlOf } from "../storage/ObjectStorage";
import { TemporaryKeys } from "../storage/TemporaryKeys";

const REGION = "local";
const SWEEP_EVERY_MS = 10_000;

/** Whether the address belongs to the storage, even if no file is there. */
export function isStored(address: string): boolean {
  // An address for which `ownMedia` yields nothing counts as not stored.
  return ownMedia(address)?.startsWith(urlOf("")) ?? false;
}

export function storageRoutes(app: FastifyInstance, backend: Backend): void {
  const { clock, storage, copies, referenceUploads } = backend;
  const keys = new TemporaryKeys(clock, backend.sessions);
  const sweep = () => Promise.all([referenceUploads.forgetExpired(), storage.deleteHidden()]);
  // Waits until the server listens: if the port is taken, another server may be using the folder.
  app.addHook("onListen", async () => storage.deleteUnfinished());
  app.addHook("onClose", async () => {
    // The order matters: `storage` stays open until `copies` has finished closing.
    await copies.close();
    await storage.close();
  });
  repeatInBackground(app, SWEEP_EVERY_MS, sweep);
  app.register(objectRoutes, { prefix: ENDPOINT, bucket: BUCKET, storage, copies, keys, clock });

  app.post("/api/v1/oss/sts", (request) => {
    const { account, session } = backend.signIn(request);
    // Checked before anything is noted or issued, so an account that is refused here leaves no
    // expected upload and gets no key.
    storage.room.check(account.id);
    const ownFolder = folderOf(account.id);
    const body = new Fields(request.body);
    const name = body.text("file_name", 1000);
    // `Photo.PNG` gives `.png` and `a.tar.gz` gives `.gz`. An ending with other characters, or
    // with more than five, is dropped.
    const ending = /^\.[a-z0-9]{1,5}$/.exec(extname(name).toLowerCase())?.[0] ?? "";
    // The random part keeps files of the same name apart; of the client's file name, just the
    // ending is used.
    const objectKey = `${ownFolder}${chinaDay(clock())}/${randomUUID()}${ending}`;
    if (body.flag("is_reference", false)) referenceUploads.expect(objectKey);
    // The key is issued for the caller's folder and not for this one object, and it is tied to the
    // session.
    const key = keys.issue(ownFolder, session);
    return {
      code: 200,
      data: {
        access_key_id: key.id,
        access_key_secret: key.secret,
        security_token: key.token,
        expiration: new Date(key.expiresAt).toISOString(),
        bucket: BUCKET,
        region: REGION,
        endpoint: ENDPOINT,
        object_key: objectKey,
        file_url: urlOf(objectKey),
      },
    };
  });

  app.post("/api/v1/oss/discard", async (request) => {
    const { id } = backend.caller(request);
    await referenceUploads.discard(id, new Fields(request.body).text("file_url", 2000));
    return ok();
  });
}
