import { lazyPage } from "../../ui/lazyPage";

/** Where the first taps lead: the app fetches them as soon as it is at rest. */
export const CirclePage = lazyPage(() => import("../../features/circle/CirclePage"));
export const LoginPage = lazyPage(() => import("../../features/login/LoginPage"));
export const MessagesPage = lazyPage(() => import("../../features/messages/MessagesPage"));
export const MyPage = lazyPage(() => import("../../features/profile/my/MyPage"));
export const PostPage = lazyPage(() => import("../../features/post/PostPage"));
export const VideoFeedPage = lazyPage(() => import("../../features/videofeed/VideoFeedPage"));

/** The pages for shared links, which open before the rest of the app is loaded. */
export const SharePage = {
  image: lazyPage(() => import("../../features/share/ImageSharePage")),
  video: lazyPage(() => import("../../features/share/VideoSharePage")),
};
