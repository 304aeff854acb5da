/*
 * Shows a single work full size, plays it if it is a video, and lets the person save it. The work
 * comes in whole as a prop, so nothing is fetched here except its media. The page removes itself
 * when the signed-in person changes.
 */
import { useEffect, useState } from "react";
import type { UserAsset } from "../../api/assets";
import { session } from "../../api/Session";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CachedImage } from "../../media/CachedImage";
import { MediaKitPlayerWidget } from "../../player/MediaKitPlayerWidget";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { GradientButton } from "../../ui/GradientButton";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./AssetPage.module.css";
import { downloadAsset } from "./downloadAsset";

/** One work as large as it can be, and the words that it was made from. */
export function AssetPage({ asset }: { asset: UserAsset }) {
  const { assetType, assetUrl, displayUrl, description, generationParams } = asset;
  const isVideo = assetType === "video";
  // `||` rather than `??`, so that an empty prompt also gives way to the description. If both are
  // empty, the paragraph is left out.
  const prompt = generationParams?.prompt || description;
  const [isSaving, setSaving] = useState(false);
  const page = usePage();

  // Whoever comes next has other works.
  useEffect(() => session.onPersonChange(() => pages.remove(page)), [page]);

  // The button is busy until downloadAsset settles, and the boolean it resolves to picks the
  // message.
  async function save() {
    setSaving(true);
    const isSaved = await downloadAsset(asset);
    setSaving(false);
    CustomSnackBar.showCenterToast(isSaved ? "已保存到相册" : "保存失败");
  }

  // A picture without an assetUrl falls back to its displayUrl. For a video the displayUrl serves
  // as the poster instead.
  return (
    <main className={styles.page}>
      <TitleBar title={isVideo ? "视频" : "图片"} />
      <div className={styles.stage}>
        {isVideo ? (
          <MediaKitPlayerWidget url={assetUrl} posterUrl={displayUrl} autoPlay />
        ) : (
          <CachedImage url={assetUrl || displayUrl} fit="contain" placeholder={<span />} />
        )}
      </div>
      {prompt && <p className={styles.prompt}>{prompt}</p>}
      <footer className={styles.footer}>
        <GradientButton busy={isSaving} onClick={() => void save()}>
          下载
        </GradientButton>
      </footer>
    </main>
  );
}
