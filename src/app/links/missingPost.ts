import type { Visit } from "../../kernel/RouteTable";
import { argumentsOf, textOf } from "../routes/visitReader";

/**
 * The link to a post that a visit only names. A page found by its address, or after a reload, has
 * lost what it was opened with.
 */
export function missingPost({ location, parameters, ...visit }: Visit): string | undefined {
  const given = argumentsOf(visit);
  if (given.item || given.videoUrl !== undefined) return undefined;
  if (!location.startsWith("/circle/post"))
    return parameters.postId && `/post/${encodeURIComponent(parameters.postId)}`;

  const named = Object.entries({ ...parameters, ...given }).map(([key, value]) => [
    key,
    textOf(value),
  ]);
  return `/circle/post?${new URLSearchParams(named)}`;
}
