/**
 * Wishes say what to generate, and `placeOf` turns one into a string key without the ratio, so
 * wishes for the same shot's picture in 9:16 and in 16:9 share one key.
 */
export interface ShotWish {
  readonly kind: "picture" | "clip";
  readonly sceneId: string;
  readonly shotNumber: number;
  /** Such as "9:16". */
  readonly ratio: string;
}

export type Wish =
  | { readonly kind: "shots"; readonly sceneId: string }
  | ShotWish
  | { readonly kind: "film"; readonly episodeId: string };

export const shotPlace = (kind: ShotWish["kind"], sceneId: string, shotNumber: number) =>
  `${kind} ${sceneId} ${shotNumber}`;

/** A key for the thing that the wish would make. */
export function placeOf(wish: Wish): string {
  if (wish.kind === "shots") return `shots ${wish.sceneId}`;
  if (wish.kind === "film") return `film ${wish.episodeId}`;
  return shotPlace(wish.kind, wish.sceneId, wish.shotNumber);
}
