/*
 * Keeps one post on screen current and lets the person like or favourite it. `onOpen` loads the
 * post and subscribes to news about it, partly through `follow`, which can also be used alone for
 * a post that needs no loading. News leads to `refresh`, which replaces `post` through `load` or,
 * if the post is gone, announces that on `lostPosts`. Marks and counts come from shared stores.
 * The subscriptions go into `scope`, which this class never ends itself, so its owner has to.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { isGone, messageOf } from "../api/ApiError";
import { session } from "../api/Session";
import { Scope } from "../kernel/Scope";
import { changedPosts } from "./changedPosts";
import { commentCountOf } from "./comments/commentCounts";
import {
  favorites,
  likes,
  type Source,
  toggleFavoritePost,
  toggleLikePost,
} from "./marks/interactions";
import { lostPeople } from "./people/lostPeople";
import { lostPosts } from "./lostPosts";
import { getPostById } from "./calls/postById";
import { isPublished, type Post } from "./Post";
import { tellFailure, TRY_LATER } from "./tellFailure";
import { updatedPost } from "./updatedPost";
import { liveNews } from "../services/liveNews";
import { CustomSnackBar } from "../ui/CustomSnackBar";

interface Surroundings {
  readonly source?: Source;
  readonly favoriteSource?: Source;
  /**
   * Called when the post is gone, and when the person has reported it. After `onOpen`, also called when they
   * block its author.
   */
  readonly onGone?: () => void;
}

export class PostOnShow {
  readonly scope = new Scope();

  readonly #surroundings: Surroundings;

  constructor(
    public post: Post,
    surroundings: Surroundings = {},
  ) {
    this.#surroundings = surroundings;
    // Observers react when `post` is replaced whole, not when something inside it changes, so an
    // update must assign a new object.
    makeAutoObservable(this, { post: observableRef }, { autoBind: true });
  }

  onOpen(): void {
    void this.refresh();
    this.scope.add(session.onPersonChange(() => void this.refresh()));
    const { onGone } = this.#surroundings;
    this.scope.add(lostPeople.listen((id) => id === this.post.userId && onGone?.()));
    this.follow();
  }

  /** A post under review is refreshed with each message, since its review may have ended. */
  follow(): void {
    const { onGone } = this.#surroundings;
    this.scope.add(changedPosts.listen((id) => id === this.post.id && void this.refresh()));
    this.scope.add(liveNews.messages.listen(() => isPublished(this.post) || void this.refresh()));
    this.scope.add(lostPosts.listen((id) => id === this.post.id && onGone?.()));
  }

  get isLiked(): boolean {
    return likes.isOn(this.post.id);
  }

  get likeCount(): number {
    return likes.count(this.post.id, this.post.isLiked, this.post.likes);
  }

  get isFavorited(): boolean {
    return favorites.isOn(this.post.id);
  }

  get favoriteCount(): number {
    return favorites.count(this.post.id, this.post.isFavorited, this.post.favorites);
  }

  get commentCount(): number {
    return commentCountOf(this.post);
  }

  toggleLike(): Promise<void> {
    return watch(toggleLikePost(this.post, { source: this.#surroundings.source }));
  }

  toggleFavorite(): Promise<void> {
    // Without a `favoriteSource` of its own, a favourite is reported with `source`.
    const { source, favoriteSource = source } = this.#surroundings;
    return watch(toggleFavoritePost(this.post, { source: favoriteSource }));
  }

  likeByDoubleTap(): void {
    // A second double tap must not take the like away, so this only ever switches it on.
    if (!this.isLiked) void this.toggleLike();
  }

  async load(): Promise<void> {
    const visitorId = session.currentUser?.id;
    const post = await getPostById(this.post.id);
    // If the person has changed during the request, the reply is dropped, since it may carry the
    // former person's marks.
    if (visitorId === session.currentUser?.id) this.post = updatedPost(this.post, post);
  }

  async refresh(): Promise<void> {
    try {
      await this.load();
    } catch (error) {
      if (!isGone(error)) return; // The former data stays.
      CustomSnackBar.showCenterToast(messageOf(error));
      // Also reaches the listener that `follow` has set up, which then calls `onGone`.
      lostPosts.send(this.post.id);
    }
  }
}

async function watch(change: Promise<unknown>): Promise<void> {
  // The failure is told here and goes no further, so callers may ignore the promise.
  await change.catch((error) => tellFailure(error, TRY_LATER));
}
