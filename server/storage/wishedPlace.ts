import type { FastifyRequest } from "fastify";
import type { Size } from "../media/svg";

const WISH = /^image\/resize,(?:m_mfit,)?w_(\d{1,4})(?:,h_(\d{1,4}))?$/;

/** The size of the place that a picture is to fill. */
export function wishedPlace({ raw }: FastifyRequest): Size | undefined {
  const query = new URLSearchParams(raw.url?.split("?")[1]);
  const wish = WISH.exec(query.get("x-oss-process") ?? "") ?? [];
  const [, width = 0, height = 0] = wish.map(Number);
  return width > 0 ? { width, height: height || 0 } : undefined;
}
