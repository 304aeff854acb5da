/** The review states whose lists a push may point at. */
const REVIEW_STATES: Readonly<Record<string, number>> = { "/my/publish": 0, "/my/review-fail": 2 };

/** Asks the my page for one of the person's own works, in the list where it now stands. */
export interface PublishLocate {
  /** Empty for the list alone. */
  readonly postId: string;
  /** As the server numbers them: 0 for all that were sent in, 2 for those refused. */
  readonly reviewState: number;
}

export function publishLocateIn(path: string, query: URLSearchParams): PublishLocate | undefined {
  const reviewState = REVIEW_STATES[path];
  if (reviewState === undefined) return undefined;
  return { postId: query.get("id")?.trim() ?? "", reviewState };
}
