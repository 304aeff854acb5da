import { lazyPage } from "../../ui/lazyPage";

/** Where the first taps lead: the app fetches them as soon as it is at rest. */
export const LoginPage = lazyPage(() => import("../../features/login/LoginPage"));
export const PostPage = lazyPage(() => import("../../features/post/PostPage"));
export const VideoFeedPage = lazyPage(() => import("../../features/videofeed/VideoFeedPage"));

/** The pages for shared links, which open before the rest of the app is loaded. */
export const SharePage = {
  image: lazyPage(() => import("../../features/share/ImageSharePage")),
  video: lazyPage(() => import("../../features/share/VideoSharePage")),
};
