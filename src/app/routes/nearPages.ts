import { lazyPage } from "../../ui/lazyPage";

export const CirclePage = lazyPage(() => import("../../features/circle/CirclePage"));
export const LoginPage = lazyPage(() => import("../../features/login/LoginPage"));
export const MessagesPage = lazyPage(() => import("../../features/messages/MessagesPage"));
export const MyPage = lazyPage(() => import("../../features/profile/my/MyPage"));
export const PostPage = lazyPage(() => import("../../features/post/PostPage"));
export const VideoFeedPage = lazyPage(() => import("../../features/videofeed/VideoFeedPage"));

export const SharePage = {
  image: lazyPage(() => import("../../features/share/ImageSharePage")),
  video: lazyPage(() => import("../../features/share/VideoSharePage")),
};
