export const CONTENT_TYPES = [
  "IMAGE",
  "VIDEO",
  "IMAGE_SET",
  "IMAGE_TEXT",
  "SCRIPT",
  "DRAMA",
] as const;

export type ContentType = (typeof CONTENT_TYPES)[number];

/** The main feeds that show a post. With "nowhere", it is only in its author's own list. */
export const SCOPE = { circle: 0, home: 1, both: 2, nowhere: 3 } as const;
export type Scope = (typeof SCOPE)[keyof typeof SCOPE];
/** The scopes of posts that others see. */
export const OPEN_SCOPES = [SCOPE.circle, SCOPE.home, SCOPE.both];

export const REVIEW = { waiting: 0, approved: 1, failed: 2 } as const;
export type Review = (typeof REVIEW)[keyof typeof REVIEW];

export interface PostCounts {
  readonly likes: number;
  readonly favorites: number;
  readonly shares: number;
  readonly comments: number;
  readonly views: number;
}

export interface Post {
  readonly id: string;
  readonly authorId: string;
  readonly contentType: ContentType;
  readonly scope: Scope;
  readonly review: Review;
  readonly title: string;
  /** In an article, each picture stands as an address on a line of its own. */
  readonly description: string;
  readonly coverUrl: string;
  /** A frame of the video. Only sample posts have one. */
  readonly homeCoverUrl?: string;
  /** In posts from the app: the video, the pictures after the cover, or all pictures in an article. */
  readonly mediaUrls: readonly string[];
  readonly hlsUrl?: string;
  readonly tagIds: readonly number[];
  /** A city by its code in `divisions.ts`. */
  readonly adcode?: string | undefined;
  /** A province. */
  readonly region: string;
  /** 0 if the post is marked as made by AI. */
  readonly isAi?: number | undefined;
  /** What AI was given to make the work, such as the prompt. */
  readonly aiPromptSummary?: Readonly<Record<string, unknown>>;
  readonly isTemplate?: boolean;
  readonly createdAt: number;
  readonly counts: PostCounts;
}

/** A post to add. Unless it says otherwise, it is approved, shows in both main feeds and is published now. */
export type NewPost = Pick<Post, "authorId" | "contentType" | "title"> &
  Partial<Omit<Post, "counts">> & {
    /** The first counts of a sample post. Comments are counted as they are added. */
    readonly counts?: Partial<Omit<PostCounts, "comments">>;
    /** Without `reviewAt`, a waiting post goes on waiting. */
    readonly reviewAt?: number;
  };

export interface Tag {
  readonly id: number;
  readonly name: string;
  /** Whether people can choose the tag on the home page. */
  readonly isOffered: boolean;
}
