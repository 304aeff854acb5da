/*
 * Shows the cover picture, or a placeholder when there is none, above a button that starts
 * drawing. The drawing state lives outside the component, so the button still shows a running
 * drawing after this view is closed and opened again.
 */
import { observer } from "mobx-react-lite";
import { ImageViewer } from "../../../../media/ImageViewer";
import type { ScriptWork } from "../../../../scripts/ScriptWork";
import { Icon } from "../../../../ui/Icon";
import { Spinner } from "../../../../ui/Spinner";
import styles from "./Cover.module.css";
import { coverOf } from "./ScriptCover";
import page from "./ScriptPreview.module.css";

export const Cover = observer(({ work }: { work: ScriptWork }) => {
  // Returns the same object for the same work on each render, so calling it here neither restarts
  // a drawing nor loses its busy state.
  const cover = coverOf(work);
  const { coverImageUrl, title } = work.script;
  return (
    <div className={styles.cover}>
      <div className={styles.picture}>
        {coverImageUrl ? (
          <ImageViewer
            enableFullscreen
            source={coverImageUrl}
            shown={{ width: 120, height: 213 }}
            alt={`${title}的封面`}
          />
        ) : (
          <p className={styles.none}>
            <Icon name="picture" size={28} />
            暂无封面
          </p>
        )}
      </div>
      <button
        type="button"
        className={page.act}
        disabled={cover.isDrawing}
        onClick={() => void cover.draw()}
      >
        {cover.isDrawing ? (
          <Spinner size={16} label="正在生成封面" />
        ) : (
          <Icon name={coverImageUrl ? "refresh" : "add"} size={16} />
        )}
        {cover.isDrawing ? "生成中" : coverImageUrl ? "重新生成" : "生成封面"}
      </button>
    </div>
  );
});
