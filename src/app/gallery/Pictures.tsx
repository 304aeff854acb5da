/*
 * Exercises picture viewing, avatars, cropping and picking, with pictures from the app's own
 * origin, files from the device and one address meant to fail. Picker actions return names for the
 * gallery to show. Cropping and Slot keep the File they receive in local state and pass it on for
 * display; nothing here uploads it.
 */
import { useState } from "react";
import { openFullscreenImage } from "../../media/FullscreenImageViewer";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ImagePickerWidget } from "../../generation/references/ImagePickerWidget";
import { openImageCropEditor } from "../../media/ImageCropEditorPage";
import { ImageViewer } from "../../media/ImageViewer";
import { LocalImage } from "../../media/LocalImage";
import { PhotoUsageNoticeDialog } from "../../generation/references/PhotoUsageNoticeDialog";
import { partOfScreen } from "../../media/ShownSize";
import { picker } from "../../platform/picker";
import type { GalleryGroup } from "./GalleryGroup";
import styles from "./Pictures.module.css";

/**
 * Height defaults to the width, and the width to 900, so art("square") asks for w=900&h=900 while
 * art("lake", 1600, 900) gives a wide picture.
 */
const art = (text: string, width = 900, height = width) =>
  `${location.origin}/media/art/${text}.svg?w=${width}&h=${height}`;
const MISSING = `${location.origin}/media/missing.png`;

/**
 * Names for avatars without a picture: plain Chinese, an emoji joined from several code points,
 * Latin letters and an empty name. They are also React keys, so they must differ.
 */
const names = ["林晚晴", "👨‍👩‍👧‍👦 一家人", "Ada", ""];

export const Pictures: GalleryGroup = {
  title: "图片",
  actions: {
    // Only the large source is passed, so the viewer has no smaller picture to show meanwhile.
    没有小图的大图: () => openFullscreenImage({ source: art("lake", 1600, 900) }),
    打不开的大图: () => openFullscreenImage({ source: MISSING }),
    照片使用须知: PhotoUsageNoticeDialog.show,
    // Reduced to names because the result is shown as JSON. Picking nothing from the list still
    // gives an array, so a toast appears.
    从相册选几张: async () => (await picker.pickImages()).map(({ name }) => name),
    // Without a video the optional chaining gives undefined, and the gallery then shows no toast.
    选视频: async () => (await picker.pickVideo())?.name,
    录视频: async () => (await picker.recordVideo())?.name,
  },
  specimens: {
    "点开，双指缩放，下滑关闭": Tiles,
    头像: () => (
      <div className={styles.row}>
        <CustomAvatar url={art("person-1", 240)} name="陈屿" size={48} />
        <CustomAvatar url={MISSING} name="坏了的头像" size={48} />
        {names.map((name) => (
          <CustomAvatar key={name} url="" name={name} size={48} />
        ))}
      </div>
    ),
    裁剪: Cropping,
    "参考图，可移除": () => <Slot isRemovable />,
    参考图: Slot,
  },
};

/**
 * Covers wide, tall, very wide and square pictures, and one that can't load. The source is the
 * key, so each tile needs its own address.
 */
function Tiles() {
  const tiles = [
    { source: art("harbour", 1600, 1000) },
    { source: art("mountain", 900, 1600) },
    { source: art("person-7", 900, 1200) },
    { source: art("panorama", 2400, 600) },
    { source: art("square") },
    { source: MISSING },
  ];
  return (
    <div className={styles.tiles}>
      {tiles.map(({ source }) => (
        <div key={source}>
          <ImageViewer
            source={source}
            shown={partOfScreen(1 / 3)}
            borderRadius={10}
            enableFullscreen
          />
        </div>
      ))}
    </div>
  );
}

/**
 * Keeps the latest cropped file and shows it below the buttons; a new crop replaces it.
 */
function Cropping() {
  const [cropped, setCropped] = useState<File>();
  const crop = async (shape: "circle" | "rectangle", source: Blob | string | undefined) => {
    // The picker gives undefined when no picture was chosen, and then the editor must not open.
    if (!source) return;
    const title = shape === "circle" ? "裁剪头像" : "裁剪背景图";
    const file = await openImageCropEditor({ source, shape, title, aspectRatio: 0.75 });
    // Leaving the editor without a file keeps the earlier result in view.
    if (file) setCropped(file);
  };
  // Waits for the picker first, then follows the same path as the fixed samples.
  const cropOwn = async () => crop("circle", await picker.pickImage());
  return (
    <div className={styles.crops}>
      <button type="button" onClick={() => void crop("circle", art("person-3", 1200, 1600))}>
        圆形
      </button>
      <button type="button" onClick={() => void crop("rectangle", art("harbour", 1600, 1000))}>
        矩形
      </button>
      <button type="button" onClick={() => void cropOwn()}>
        从相册
      </button>
      <button type="button" onClick={() => void crop("circle", MISSING)}>
        打不开的
      </button>
      {cropped && <LocalImage file={cropped} width="50%" fit="contain" />}
    </div>
  );
}

/**
 * The remove handler is passed only when isRemovable is set. Used directly as a specimen, Slot
 * gets no props and so takes the default, false.
 */
function Slot({ isRemovable = false }: { isRemovable?: boolean }) {
  const [image, setImage] = useState<File>();
  return (
    <ImagePickerWidget
      title="添加参考图片"
      subtitle="不上传也可直接生成，支持最大10MB的JPG/PNG"
      currentImage={image}
      onImageSelected={setImage}
      onRemove={isRemovable ? () => setImage(undefined) : undefined}
    />
  );
}
