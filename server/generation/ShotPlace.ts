/** Where a shot stands in a script. */
export interface ShotPlace {
  readonly sceneId: string;
  readonly number: number;
  /** What it told when work for it was ordered. A new plan has other shots under the same numbers. */
  readonly description?: string | undefined;
  /** The pictures that it had then. */
  readonly images?: readonly string[] | undefined;
  /** The clip that it had. */
  readonly clip?: string | undefined;
}
