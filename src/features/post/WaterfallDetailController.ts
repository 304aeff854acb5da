/*
 * Keeps one post up to date while its detail view is open. It starts with the given item, replaces
 * it with the loaded post, and loads again when the session's person changes. Liked and favorite
 * states are worked out from the item together with shared stores, and failed toggles end in a
 * toast.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../api/ApiError";
import { session } from "../../api/Session";
import { Scope } from "../../kernel/Scope";
import { favorites, likes, toggleFavoritePost, toggleLikePost } from "../../posts/interactions";
import { lostPeople } from "../../posts/lostPeople";
import { lostPosts } from "../../posts/lostPosts";
import { getPostById } from "../../posts/postById";
import type { Post } from "../../posts/Post";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

/** One post. It opens with what the card knew, and fills in. */
export class WaterfallDetailController {
  readonly scope = new Scope();

  constructor(
    public item: Post,
    private readonly close: () => void,
  ) {
    // With `autoBind`, methods such as `likeByDoubleTap` can be handed over as bare callbacks.
    makeAutoObservable<this, "close">(
      this,
      { scope: false, item: observableRef, close: false },
      { autoBind: true },
    );
  }

  /** Loads the post, and again for whoever signs in. */
  onOpen(): void {
    // The promise can be dropped because `load` catches its own failures.
    const load = () => void this.load();
    load();
    this.scope.add(session.onPersonChange(load));
    // The listeners compare with the item held at that moment, and the scope keeps them only as
    // long as the view.
    this.scope.add(lostPosts.listen((id) => id === this.item.id && this.close()));
    this.scope.add(lostPeople.listen((id) => id === this.item.userId && this.close()));
  }

  get isLiked(): boolean {
    // The store gets the post's own flag along with its id, as `likeCount` also does with the
    // number.
    return likes.isOn(this.item.id, this.item.isLiked);
  }

  get likeCount(): number {
    return likes.count(this.item.id, this.item.isLiked, this.item.likes);
  }

  get isFavorited(): boolean {
    return favorites.isOn(this.item.id, this.item.isFavorited);
  }

  get favoriteCount(): number {
    return favorites.count(this.item.id, this.item.isFavorited, this.item.favorites);
  }

  toggleLike(): Promise<void> {
    return tellFailure(toggleLikePost(this.item));
  }

  toggleFavorite(): Promise<void> {
    return tellFailure(toggleFavoritePost(this.item));
  }

  /** A double tap never takes a like back. */
  likeByDoubleTap(): void {
    // `isLiked` is asked first because `toggleLike` would otherwise remove an existing like.
    if (!this.isLiked) void this.toggleLike();
  }

  private async load(): Promise<void> {
    // Remembers who asked. If person A's answer arrives after B has signed in, it is dropped, as
    // it may carry A's likes; the session listener has already started a load for B. Two undefined
    // ids match, so visitors who are not signed in get their post too.
    const visitorId = session.currentUser?.id;
    try {
      const item = await getPostById(this.item.id);
      if (visitorId === session.currentUser?.id) this.item = item;
    } catch {
      // The card's own data stays.
    }
  }
}

/**
 * Turns a rejection into a toast and then resolves, so callers may ignore the promise.
 */
async function tellFailure(change: Promise<unknown>): Promise<void> {
  try {
    await change;
  } catch (error) {
    CustomSnackBar.showCenterToast(messageOf(error));
  }
}
