/*
 * Plays on endlessly from one video by asking for posts related to the last one. `loadMore`
 * appends an answer and `refresh` starts again from the seed. Both end in `take`, which drops
 * posts without a playback address and repeated ids.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { playbackUrl, type Post } from "../../../posts/Post";
import { getInfoList } from "../../../posts/calls/postById";
import type { Playlist } from "../Playlist";

export class RelatedPlaylist implements Playlist {
  videos: readonly Post[];
  readonly start = 0;
  readonly playsOn = true;
  #loading: Promise<void> | undefined;

  constructor(private readonly seed: Post) {
    this.videos = [seed];
    makeAutoObservable(this, { videos: observableRef }, { autoBind: true });
  }

  loadMore(last: Post): Promise<void> {
    // Calls during a load share its promise, whatever their `last` is. Clearing the field
    // afterwards lets the next call load again, also after a failure.
    this.#loading ??= this.load(last).finally(() => (this.#loading = undefined));
    return this.#loading;
  }

  async refresh(): Promise<() => void> {
    // This wait can't fail, as `load` catches its errors. A failure of the request below does
    // reach the caller, and the videos stay as they were.
    await this.#loading;
    const related = await getInfoList(this.seed.id);
    return () => this.take([this.seed], related);
  }

  private async load(last: Post): Promise<void> {
    try {
      const related = await getInfoList(last.id);
      this.take(this.videos, related);
    } catch {
      // The next call of `loadMore` tries again.
    }
  }

  private take(shown: readonly Post[], related: readonly Post[]): void {
    const all = [...shown, ...related.filter(playbackUrl)];
    // A `Map` keeps a repeated id at its first place but with its latest value, so a post is
    // updated without moving.
    this.videos = [...new Map(all.map((post) => [post.id, post])).values()];
  }
}
