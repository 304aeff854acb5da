import { lazyPage } from "../../ui/lazyPage";

export const CirclePage = lazyPage(() => import("../../features/circle/CirclePage"));
export const LoginPage = lazyPage(() => import("../../features/login/LoginPage"), "white");
export const MessagesPage = lazyPage(() => import("../../features/messages/MessagesPage"));
export const MyPage = lazyPage(() => import("../../features/profile/my/MyPage"));
export const PostPage = lazyPage(() => import("../../features/post/PostPage"), "white");
export const VideoFeedPage = lazyPage(
  () => import("../../features/videofeed/VideoFeedPage"),
  "black",
);

export const SharePage = {
  image: lazyPage(() => import("../../features/share/ImageSharePage"), "white"),
  video: lazyPage(() => import("../../features/share/VideoSharePage"), "white"),
};
