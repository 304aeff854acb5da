/*
 * Shows the screen for choosing a video's cover: the crop area, the strip of frames and the
 * buttons to leave or finish. The controller owns the selection, while the crop area holds the
 * current placement, which is read through a ref when the person finishes. The page closes with
 * the new cover as the result of `editCover`.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { useLeaveGuard, usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CropArea, type CropView } from "../../../media/CropArea";
import styles from "../../../media/cropPage.module.css";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { confirm } from "../../../ui/confirm";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import { COVER, CoverEditorController, type NewCover } from "./CoverEditorController";
import discardedCover from "./discard-cover.svg";
import { FrameStrip } from "./FrameStrip";

/**
 * Lets the person choose a video's cover. Resolves with what changes in the video's item, or with nothing if
 * they change nothing or leave.
 */
export function editCover(item: PublishItem): Promise<NewCover | undefined> {
  return pages.openPage(<CoverEditorPage item={item} />);
}

const CoverEditorPage = observer(({ item }: { item: PublishItem }) => {
  const page = usePage();
  const controller = usePageController(() => new CoverEditorController(item));
  const { image, hasFailed, isLoading, isCutting } = controller;
  const area = useRef<CropView>(null);
  // While the cover is being cut, the guard answers false without asking; otherwise the dialog's
  // answer decides.
  useLeaveGuard(() => !isCutting && askToLeave());

  async function finish() {
    const cover = await controller.finish(area.current!);
    // After a failure `cover` is undefined and the page stays open for another try. "unchanged"
    // closes it, but becomes undefined, which callers of `editCover` read as no change.
    if (cover) pages.remove(page, cover === "unchanged" ? undefined : cover);
  }

  // Without a picture the crop area tells three cases apart: a failed preview, frames that are
  // still loading, and a video that gave nothing to show.
  return (
    <main className={styles.page}>
      <header>
        <button
          type="button"
          aria-label="关闭"
          disabled={isCutting}
          onClick={() => void pages.back()}
        >
          <Icon name="close" />
        </button>
      </header>
      <CropArea
        ref={area}
        image={image}
        aspectRatio={COVER.width / COVER.height}
        place={controller.place}
        hint="使用双指进行缩放"
      >
        {hasFailed && <strong>预览失败</strong>}
        {!image && !hasFailed && (isLoading ? <Spinner size={32} /> : <strong>暂无可用帧</strong>)}
      </CropArea>
      <FrameStrip controller={controller} />
      <footer>
        <button type="button" disabled={isCutting} onClick={() => void pages.back()}>
          退出
        </button>
        <GradientButton busy={isCutting} onClick={() => void finish()}>
          完成
        </GradientButton>
      </footer>
    </main>
  );
});

const askToLeave = () =>
  confirm({
    picture: discardedCover,
    title: "放弃封面",
    text: "返回后，所选封面将不再保存",
    confirmLabel: "确定",
  });
