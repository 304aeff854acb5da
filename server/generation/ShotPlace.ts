/** Where a shot stands in a script. */
export interface ShotPlace {
  readonly sceneId: string;
  readonly number: number;
}
