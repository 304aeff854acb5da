/**
 * Holds one sample script as read-only data: `cast` maps each name to role and description, and
 * `play` names its speakers by those keys.
 */
export interface SampleScript {
  readonly author: string;
  readonly title: string;
  readonly cover: string;
  readonly genre: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly price: number;
  readonly rating: readonly [score: number, votes: number];
  readonly cast: Readonly<Record<string, readonly [role: string, description: string]>>;
  /** All episodes, as `readPlay` reads them. */
  readonly play: string;
}
