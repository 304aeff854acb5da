import { askForFollows } from "../../api/follow";
import type { Post } from "../Post";
import { favorites, likes } from "./interactions";

/** Call it before a request for posts: what it gives takes over what the signed-in person made of them. */
export function askForMarks(): (posts: readonly Post[]) => void {
  const learnLikes = likes.ask();
  const learnFavorites = favorites.ask();
  const learnFollows = askForFollows();
  return (posts) => {
    learnLikes(posts.map(({ id, isLiked }) => [id, isLiked]));
    learnFavorites(posts.map(({ id, isFavorited }) => [id, isFavorited]));
    learnFollows(posts.map(({ author }) => author));
  };
}
