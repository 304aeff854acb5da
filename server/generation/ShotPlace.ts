/** The optional fields say what the shot was like when a job for it began. */
export interface ShotPlace {
  readonly sceneId: string;
  readonly number: number;
  /** After a new plan, another shot may have the same number. */
  readonly description?: string | undefined;
  readonly images?: readonly string[] | undefined;
  readonly clip?: string | undefined;
}
