import { askForFollows } from "../../api/follow";
import type { Post } from "../Post";
import { favorites, likes } from "./interactions";

/** Call this before a request for posts, and the returned function with the loaded posts. */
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
