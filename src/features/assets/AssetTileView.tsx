/*
 * Draws one work as a button that reacts to both a tap and a long press. It decides nothing
 * itself: both gestures go to the AssetsController, which opens the work or changes the selection,
 * and the tile redraws from that selection.
 */
import { observer } from "mobx-react-lite";
import type { UserAsset } from "../../api/assets";
import { plainPrompt } from "../../generation/recipe";
import { PlainImage } from "../../media/PlainImage";
import { partOfScreen } from "../../media/ShownSize";
import { CircleSelectionBadge } from "../../ui/CircleSelectionBadge";
import { Icon } from "../../ui/Icon";
import { useLongPress } from "../../ui/useLongPress";
import type { AssetsController } from "./AssetsController";
import styles from "./AssetTileView.module.css";

interface Props {
  asset: UserAsset;
  assets: AssetsController;
}

export const AssetTileView = observer(({ asset, assets }: Props) => {
  const { assetType, displayUrl, durationSeconds = 0 } = asset;
  const { selection } = assets;
  const tile = useLongPress<HTMLButtonElement>(() => assets.press(asset));
  // Has three states. Undefined means that no selection is going on, so there is neither a badge
  // nor an aria-pressed attribute; false shows an empty badge and true a ticked one.
  const isSelected = selection.isOn ? selection.has(asset) : undefined;

  // The duration appears from one second up. A video without a known duration counts as 0 and gets
  // no label.
  return (
    <button
      ref={tile}
      type="button"
      className={styles.work}
      aria-label={describe(asset)}
      aria-pressed={isSelected}
      onClick={() => assets.tap(asset)}
    >
      <PlainImage
        url={displayUrl}
        shown={partOfScreen(1 / 3, 1)}
        fallback={<Icon name="picture" size={28} />}
      />
      {assetType === "video" && durationSeconds >= 1 && (
        <span className={styles.duration}>{durationSeconds}s</span>
      )}
      {isSelected !== undefined && <CircleSelectionBadge selected={isSelected} />}
    </button>
  );
});

/**
 * Takes the first text that isn't empty: the title, the prompt as plainPrompt gives it, the
 * description, and at last the kind of work, so the button always has a name.
 */
function describe({ assetType, title, description, generationParams }: UserAsset): string {
  const kind = assetType === "video" ? "视频" : "图片";
  return title || plainPrompt(generationParams?.prompt ?? "") || description || kind;
}
