/*
 * Offers four ways to begin creating in a tile sheet. Each tile carries a function as its value;
 * the caller awaits the sheet and then calls what it got, so the choice and the action stay
 * separate steps.
 */
import { pages } from "../../kernel/PageStack";
import { editorPage } from "../../posts/publish/editorPage";
import { originalContentOf, pickAssets } from "../../posts/publish/pickAssets";
import { MOST_PICTURES } from "../../posts/publish/PublishRequest";
import assetIcon from "../../ui/assets/publish-asset.svg";
import albumIcon from "../../ui/assets/publish-photo-album.svg";
import templateIcon from "../../ui/assets/publish-template.svg";
import toolIcon from "../../ui/assets/publish-tool.svg";
import { TileSheet } from "../../ui/TileSheet";

const ACTIONS = [
  {
    icon: assetIcon,
    title: "从资产中发表",
    subtitle: "发布你创作过的作品吧",
    value: publishFromAssets,
  },
  {
    icon: albumIcon,
    title: "从相册中发表",
    subtitle: "相册素材，即刻分享",
    value: publishFromAlbum,
  },
  {
    icon: templateIcon,
    title: "模板中心",
    subtitle: "超多模板，一键拍同款",
    // A function, because a bare call would open the page as soon as this module loads.
    value: () => pages.open("/template-center"),
  },
  {
    icon: toolIcon,
    title: "创作工具",
    subtitle: "AI图片视频生成，创意随心",
    value: () => pages.open("/create"),
  },
];

export const offerBeginnings = () => TileSheet.show("开始创作", ACTIONS);

async function publishFromAssets(): Promise<void> {
  // If nothing is picked, `asset` is undefined and no editor opens.
  const [asset] = await pickAssets(1);
  if (asset) void editorPage.open({ fromAssets: true, originalContent: originalContentOf(asset) });
}

async function publishFromAlbum(): Promise<void> {
  // The picker's code is loaded only when this way is chosen.
  const { pickMediaForPublish } = await import("../../posts/publish/pickMedia");
  const picked = await pickMediaForPublish(MOST_PICTURES);
  if (picked) void editorPage.open({ picked });
}
