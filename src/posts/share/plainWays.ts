/*
 * Builds the texts and ways for sharing a post through the clipboard. The WeChat way copies in
 * `compose` and opens the app in `take`, while the other way does everything in `take`. Both count
 * the share.
 */
import { environment } from "../../api/environment";
import { segment } from "../../api/request";
import { S } from "../../i18n/S";
import { copyText } from "../../platform/copyText";
import {
  COPY_LOOK,
  findWeChat,
  type Way,
  WECHAT_LOOK,
} from "../../services/share/ShareBottomSheet";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { UrlOpen } from "../../ui/UrlOpen";
import { wordsIn } from "../wordsIn";
import type { Post } from "../Post";
import { countShare } from "./countShare";

export const INVITATION = "快来看看这条内容～";

export const sharedTitle = (post: Post): string => post.title.trim() || wordsIn(post) || S.appName;

/** Ways to share a post by copying a text about it. */
export function plainWays(post: Post): readonly Way[] {
  // Links the two steps of the WeChat way: `compose` sets it and `take` awaits it. If `take` ran
  // first, it would find undefined and not open WeChat.
  let copying: Promise<boolean>;
  return [
    {
      ...WECHAT_LOOK,
      label: "微信",
      compose() {
        const text = messageAbout(post);
        // Starts to copy before the text has loaded, since Safari allows it only during the tap.
        copying = copy(text);
        return text;
      },
      async take() {
        if ((await copying) && (await findWeChat())) UrlOpen.openUrl("weixin://");
      },
    },
    {
      ...COPY_LOOK,
      take() {
        // Isn't awaited, since the text below needs nothing from the server's answer.
        void countShare(post);
        return copy(
          `看我在澜朵发现了什么！我发布了一篇AI作品，快来看吧！😆  “${post.id}”，点击链接或复制本条信息，打开【澜朵】App查看精彩内容！`,
        );
      },
    },
  ];
}

/**
 * The defaults fill in only fields that are undefined. If the count fails, `countShare` gives an
 * empty object, so all three lines come from the post itself.
 */
async function messageAbout(post: Post): Promise<string> {
  const {
    title = sharedTitle(post),
    description = INVITATION,
    url = `${environment.h5BaseUrl}/post/${segment(post.id)}`,
  } = await countShare(post);
  return [title, description, url].join("\n");
}

async function copy(text: string | Promise<string>): Promise<boolean> {
  const isCopied = await copyText(text);
  CustomSnackBar.showCenterToast(isCopied ? "复制成功" : "复制链接失败");
  return isCopied;
}
