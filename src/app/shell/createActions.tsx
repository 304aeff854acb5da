import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import { PlainPage } from "../../ui/PlainPage";
import { CreateActionSheet } from "./CreateActionSheet";

/** A generated work, as far as publishing it needs to know. */
export interface PickedAsset {
  assetType: "image" | "video";
  assetUrl?: string;
  thumbnailUrl?: string;
}

/** The create button: a guest logs in first, then the sheet offers the ways to begin. */
export async function startCreating(): Promise<void> {
  if (!(await session.login())) return;
  const begin = await pages.openOverlay<() => void>(<CreateActionSheet />);
  begin?.();
}

export async function publishFromAssets(): Promise<void> {
  const picked = await pages.openPage<PickedAsset[]>(<PlainPage title="我的资产" />);
  const asset = picked?.[0];
  if (asset) void pages.open("/create_post", editorArguments(asset));
}

export function publishFromAlbum(): void {
  void pages.openPage(<PlainPage title="从相册中发表" />);
}

export function editorArguments({ assetType, assetUrl, thumbnailUrl }: PickedAsset) {
  const urls = assetUrl ? [assetUrl] : [];
  return {
    isSimilarPost: false,
    fromAssets: true,
    originalContent: {
      videos: assetType === "video" ? urls : [],
      images: assetType === "image" ? urls : [],
      cover_url: thumbnailUrl ?? "",
      is_template: true,
    },
  };
}
