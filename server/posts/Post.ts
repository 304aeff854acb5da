/** The names are those of the wire. */
export const CONTENT_TYPES = [
  "IMAGE",
  "VIDEO",
  "IMAGE_SET",
  "IMAGE_TEXT",
  "SCRIPT",
  "DRAMA",
] as const;

export type ContentType = (typeof CONTENT_TYPES)[number];

/** Where a post shows. The first three numbers are those of the wire; "nowhere" is its author's own list. */
export const SCOPE = { circle: 0, home: 1, both: 2, nowhere: 3 } as const;
export type Scope = (typeof SCOPE)[keyof typeof SCOPE];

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
  /** The whole text of a long article, each of its pictures as an address on a line of its own. */
  readonly description: string;
  readonly coverUrl: string;
  /** How the video itself begins, where its cover is another picture. */
  readonly homeCoverUrl?: string;
  /** The video, or the pictures after the cover. */
  readonly mediaUrls: readonly string[];
  /** A playlist of the same video. */
  readonly hlsUrl?: string;
  readonly tagIds: readonly number[];
  /** A city by its code in `divisions.ts`. */
  readonly adcode?: string | undefined;
  /** The province that the author wrote from. */
  readonly region: string;
  /** 0: declared as made by AI; 1: ordinary; missing: nothing declared. */
  readonly isAi?: number | undefined;
  /** What the work was made with, for others to make the same. */
  readonly aiPromptSummary?: Readonly<Record<string, unknown>>;
  /** Shown in the template center. */
  readonly isTemplate?: boolean;
  readonly createdAt: number;
  readonly counts: PostCounts;
}

/** A post as it comes in. What is missing is usual: approved, shown everywhere, of now. */
export type NewPost = Pick<Post, "authorId" | "contentType" | "title"> &
  Partial<Omit<Post, "counts">> & {
    /** What it starts with, for posts with a past. Comments count as they are added. */
    readonly counts?: Partial<Omit<PostCounts, "comments">>;
    /** When its review ends. Without that, a waiting post goes on waiting. */
    readonly reviewAt?: number;
  };

export interface Tag {
  readonly id: number;
  readonly name: string;
  /** Whether the home page offers it. Other tags only stand at their posts. */
  readonly isOffered: boolean;
}
