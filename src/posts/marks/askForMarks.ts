import { askForFollows } from "../../api/follow";
import type { Post } from "../Post";
import { favorites, likes } from "./interactions";

/**
 * Call this before a request for posts, and the returned function with the loaded posts. It stores which of
 * them the signed-in person likes or has as favourites, and which of their authors the person follows.
 */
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
