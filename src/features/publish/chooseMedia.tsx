/*
 * Lets a person add pictures or videos from their own works, the album or the camera, and turns
 * each source's answer into a list of `Chosen`. The tiles of a sheet carry functions, so a picker
 * starts after its tile is chosen. Cancelling gives an empty list, which callers can add without a
 * special case.
 */
import { type PickedAsset, pickAssets } from "../../posts/publish/pickAssets";
import {
  type PickedFile,
  pickImages,
  pickVideo,
  recordVideo,
  takePhoto,
} from "../../posts/publish/pickMedia";
import { MOST_PICTURES, type PublishItem } from "../../posts/publish/PublishRequest";
import assetIcon from "../../ui/assets/publish-asset.svg";
import albumIcon from "../../ui/assets/publish-photo-album.svg";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { TileSheet } from "../../ui/TileSheet";
import { LARGEST_UPLOAD_MB, largestUpload } from "../../upload/uploadLimits";

export type Chosen = { readonly kind: PublishItem["kind"] } & (
  | { readonly file: PickedFile }
  | { readonly url: string; readonly cover?: string | undefined }
);

const FROM_ASSETS = { icon: assetIcon, title: "从资产中发表", subtitle: "发布你创作过的作品吧" };
const FROM_ALBUM = { icon: albumIcon, title: "从相册中发表", subtitle: "相册素材，即刻分享" };

export async function choosePictures(room: number): Promise<readonly Chosen[]> {
  // With no room left, the sheet isn't opened at all.
  if (room <= 0) {
    CustomSnackBar.showCenterToast(`最多选择${MOST_PICTURES}张图片`);
    return [];
  }
  const choose = await TileSheet.show("添加图片", [
    { ...FROM_ASSETS, value: () => chooseAssets("image", room) },
    { ...FROM_ALBUM, value: async () => chosenFiles("image", await pickImages(room)) },
    {
      icon: <Icon name="camera" />,
      title: "拍照",
      subtitle: "拍摄图片",
      value: async () => chosenFiles("image", await photo()),
    },
  ]);
  // A sheet closed without a choice gives no function to call, hence the empty list.
  return (await choose?.()) ?? [];
}

export async function chooseVideo(): Promise<readonly Chosen[]> {
  const choose = await TileSheet.show("添加视频", [
    { ...FROM_ASSETS, value: () => chooseAssets("video", 1) },
    { ...FROM_ALBUM, value: async () => chosenFiles("video", [await pickVideo()]) },
    {
      icon: <Icon name="film" />,
      title: "录制视频",
      subtitle: "拍摄视频（最长60s）",
      value: async () => chosenFiles("video", [await recordVideo()]),
    },
  ]);
  return (await choose?.()) ?? [];
}

/**
 * Pickers that were cancelled leave undefined in the list, which is dropped here.
 */
export function chosenFiles(
  kind: PublishItem["kind"],
  files: readonly (PickedFile | undefined)[],
): Chosen[] {
  return files.filter((file) => file !== undefined).map((file) => ({ kind, file }));
}

async function photo(): Promise<File[]> {
  const taken = await takePhoto();
  if (!taken) return [];
  // A picture of exactly the largest size is still accepted.
  if (taken.size <= largestUpload("picture")) return [taken];
  CustomSnackBar.showCenterToast(`拍摄的图片不能超过${LARGEST_UPLOAD_MB.picture}MB`);
  return [];
}

async function chooseAssets(kind: PublishItem["kind"], room: number): Promise<Chosen[]> {
  const assets = await pickAssets(room, kind);
  // Works of the other kind and those without an address are dropped before the cut to `room`, so
  // they take no places.
  const works = assets.flatMap((asset) => (asset.assetType === kind ? chosenWork(asset) : []));
  // The message appears if something was picked but nothing is usable; an empty pick stays silent.
  if (assets.length > 0 && works.length === 0)
    CustomSnackBar.showCenterToast(kind === "video" ? "请选择视频作品" : "请选择图片素材");
  return works.slice(0, room);
}

function chosenWork({ assetType: kind, assetUrl, thumbnailUrl }: PickedAsset): Chosen[] {
  const url = assetUrl?.trim();
  if (!url) return [];
  // A picture is its own preview, so `thumbnailUrl` is passed on for videos alone.
  return [{ kind, url, cover: kind === "video" ? thumbnailUrl : undefined }];
}
