/*
 * Wraps some pages so that the code of each comes through its own `import()`. CirclePage,
 * MessagesPage and MyPage pass no ground to show while loading; the others do.
 */
import { lazyPage } from "../../ui/lazyPage";
import { black, tinted, white } from "./grounds";

export const CirclePage = lazyPage(() => import("../../features/circle/CirclePage"));
export const LoginPage = white(() => import("../../features/login/LoginPage"));
export const MessagesPage = lazyPage(() => import("../../features/messages/MessagesPage"));
export const MyPage = lazyPage(() => import("../../features/profile/my/MyPage"));
export const PostPage = white(() => import("../../features/post/PostPage"));
export const VideoFeedPage = black(() => import("../../features/videofeed/VideoFeedPage"));

/**
 * The route of a shared image and that of a shared video each take their page from here.
 */
export const SharePage = {
  image: tinted(() => import("../../features/share/ImageSharePage")),
  video: tinted(() => import("../../features/share/VideoSharePage")),
};
