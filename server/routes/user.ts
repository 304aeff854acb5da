import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";

export function userRoutes(app: FastifyInstance, backend: Backend): void {
  app.get("/api/v1/user/info", ownRecord);
  app.get("/api/v1/users/profile", ownRecord);

  function ownRecord(request: FastifyRequest) {
    const account = backend.caller(request);
    return ok({
      id: account.id,
      user_id: account.id,
      name: account.name,
      user_name: account.name,
      phone: account.phone,
      user_head_url: account.avatarUrl,
      user_back_url: account.backgroundUrl,
      user_bio: account.bio,
      sign: account.bio,
      created_at: new Date(account.createdAt).toISOString(),
    });
  }
}
