import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { pageOf } from "../pageOf";
import { personRecord } from "../personRecord";

const CONTENT_TYPES = ["IMAGE_SET", "VIDEO"] as const;

/** A work that others may make after. */
export interface Template {
  readonly id: string;
  readonly authorId: string;
  readonly contentType: (typeof CONTENT_TYPES)[number];
  readonly title: string;
  readonly coverUrl: string;
  readonly videoUrl: string;
  /** What the work was made with. */
  readonly params: Readonly<Record<string, unknown>>;
  readonly createdAt: number;
}

export function templateRoutes(app: FastifyInstance, backend: Backend): void {
  const templates = backend.store.collection<Template>("templates");

  app.post("/api/v1/newPost/template/list", (request) => {
    backend.caller(request);
    const body = new Fields(request.body);
    const wanted = body.texts("content_type_list", { count: 10, length: 20 });
    const types = wanted.length > 0 ? wanted : CONTENT_TYPES;
    const all = templates
      .all()
      .filter(({ contentType }) => types.some((type) => type === contentType));
    const { items, total, ...page } = pageOf(all, body, 10);
    return ok({ ...page, items: items.map(templateRecord), total_count: total });
  });

  function templateRecord(template: Template) {
    const author = backend.accounts.get(template.authorId);
    return {
      post_id: template.id,
      content_type: template.contentType,
      title: template.title,
      description: "",
      cover_url: template.coverUrl,
      video_url: template.videoUrl,
      user_info: author && personRecord(author),
      ai_prompt_summary: template.params,
      is_ai: 1,
      published_at: new Date(template.createdAt).toISOString(),
    };
  }
}
