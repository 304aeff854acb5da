/*
 * Picks one of three views for the media of a post: an invitation to add some while there are
 * none, a single large tile, or a grid that can be sorted. All three work on the same
 * EditorController and, as observers, give way to one another as its list changes. New media come
 * in through the controller's choose method, while a new cover goes straight to the item it
 * belongs to.
 */
import { observer } from "mobx-react-lite";
import { MOST_PICTURES } from "../../../posts/publish/PublishRequest";
import { FormSection } from "../../../ui/form/FormSection";
import { Icon } from "../../../ui/Icon";
import { editCover } from "../cover/editCover";
import type { EditorController } from "./EditorController";
import styles from "./MediaSection.module.css";
import { MediaTile } from "./MediaTile";
import { useSorting } from "./useSorting";

const OFFERS = {
  post: { title: "上传图片", hint: `最多选择${MOST_PICTURES}张图片` },
  video: { title: "上传视频", hint: "支持录制视频、选择视频" },
  any: { title: "点击添加媒体", hint: "支持拍照、录制视频、选择多张图片" },
};

/** The pictures or the video of the post, with all that can be done to them. */
export const MediaSection = observer(({ editor }: { editor: EditorController }) => {
  const { media, isLocked, isVideo } = editor;
  const [first] = media;
  // Past this line there is at least one item, which Single relies on when it takes the first
  // without a check.
  if (!first) return <Offer editor={editor} />;
  // A lone work is worth a closer look, unless others may come beside it.
  if (media.length === 1 && (isVideo || isLocked)) return <Single editor={editor} />;

  // Two or more items end up here, and so does a lone picture in an unlocked editor, because only
  // the grid has the button for adding more.
  return <Grid editor={editor} />;
});

const Grid = observer(({ editor }: { editor: EditorController }) => {
  const { media, isLocked } = editor;
  // The tiles below are keyed by the item's id rather than by position, so a tile keeps its
  // element and state when sorting moves it.
  const { held, grid } = useSorting(editor);

  return (
    <FormSection title="媒体文件" aside={`${media.length}/${MOST_PICTURES}`}>
      <div className={styles.grid} {...grid}>
        {media.map((item, index) => (
          <MediaTile
            key={item.plain.id}
            editor={editor}
            item={item}
            position={index + 1}
            isHeld={item === held}
          />
        ))}
        {!isLocked && editor.room > 0 && (
          <button type="button" className={styles.more} onClick={() => void editor.choose()}>
            <Icon name="add" />
            添加更多
          </button>
        )}
      </div>
    </FormSection>
  );
});

const Offer = observer(({ editor }: { editor: EditorController }) => {
  // While no media mode is set, the general offer for pictures and videos is shown.
  const { title, hint } = OFFERS[editor.mediaMode ?? "any"];
  return (
    <button type="button" className={styles.offer} onClick={() => void editor.choose()}>
      <Icon name="picture" size={32} />
      <strong>{title}</strong>
      <small>{hint}</small>
    </button>
  );
});

const Single = observer(({ editor }: { editor: EditorController }) => {
  const item = editor.media[0]!;

  async function chooseCover() {
    const cover = await editCover(item.plain);
    // The cover editor can end without a cover, and then the item keeps what it has.
    if (cover) item.change(cover);
  }

  // The cover button is for videos only, and it waits until the item has left the preparing state.
  return (
    <div className={styles.single}>
      <MediaTile editor={editor} item={item} isWhole>
        {item.isVideo && item.state !== "preparing" && (
          <button type="button" onClick={() => void chooseCover()}>
            设置封面
          </button>
        )}
      </MediaTile>
    </div>
  );
});
