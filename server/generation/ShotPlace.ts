/** A shot's place in a script, and what the shot was like when something was to be made for it. */
export interface ShotPlace {
  readonly sceneId: string;
  readonly number: number;
  /** The shot's text at that time. After a new plan, another shot may stand under the same number. */
  readonly description?: string | undefined;
  /** The pictures that the shot had at that time. */
  readonly images?: readonly string[] | undefined;
  /** The video that the shot had at that time. */
  readonly clip?: string | undefined;
}
