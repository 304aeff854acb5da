/*
 * Shows a post's media in one of three views, chosen from the state of the list: an offer to add
 * some, a single large tile, or a sortable grid. The views pass taps on to the MediaList, and
 * since they are observers, they follow its changes by themselves. Only the single view lets the
 * author set a video's cover.
 */
import { observer } from "mobx-react-lite";
import { MOST_PICTURES } from "../../../posts/publish/PublishRequest";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { FormSection } from "../../../ui/form/FormSection";
import { Icon } from "../../../ui/Icon";
import { editCover } from "../cover/CoverEditorPage";
import type { MediaList } from "./MediaList";
import styles from "./MediaSection.module.css";
import { MediaTile } from "./MediaTile";
import { useSorting } from "./useSorting";

const OFFERS = {
  post: { title: "上传图片", hint: `最多选择${MOST_PICTURES}张图片` },
  video: { title: "上传视频", hint: "支持录制视频、选择视频" },
  any: { title: "点击添加媒体", hint: "支持拍照、录制视频、选择多张图片" },
};

interface Props {
  list: MediaList;
  title?: string | undefined;
}

export const MediaSection = observer(({ list, title }: Props) => {
  const { items, isLocked, hasVideo, isEmpty } = list;
  // A single item shows large, unless more pictures can be added beside it.
  const isSingle = items.length === 1 && (hasVideo || isLocked);
  // A lone picture in an unlocked list gets the grid too, because that is where the button for
  // adding more is.
  if (!isEmpty && !isSingle) return <Grid list={list} title={title} />;

  const view = isEmpty ? <Offer list={list} /> : <Single list={list} />;
  return title ? <FormSection title={title}>{view}</FormSection> : view;
});

/**
 * The default title also applies when `title` is passed on as undefined, so the grid has a heading
 * even where the other two views go without.
 */
const Grid = observer(({ list, title = "媒体文件" }: Props) => {
  const { items, isLocked } = list;
  // `grid` belongs on the direct parent of the tiles. The button for adding more comes after them,
  // so a tile's index equals its item's index.
  const { held, grid } = useSorting(list);

  return (
    <FormSection title={title} aside={`${items.length}/${MOST_PICTURES}`}>
      <div className={styles.grid} {...grid}>
        {items.map((item, index) => (
          <MediaTile
            key={item.plain.id}
            list={list}
            item={item}
            position={index + 1}
            isHeld={item === held}
          />
        ))}
        {!isLocked && list.room > 0 && (
          <button type="button" className={styles.more} onClick={() => void list.choose()}>
            <Icon name="add" />
            添加更多
          </button>
        )}
      </div>
    </FormSection>
  );
});

const Offer = observer(({ list }: { list: MediaList }) => {
  // Only an empty list gets here, so the mode is undefined unless the list's options fixed it.
  const { title, hint } = OFFERS[list.mode ?? "any"];
  return (
    <button type="button" className={styles.offer} onClick={() => void list.choose()}>
      <Icon name="picture" size={32} />
      <strong>{title}</strong>
      <small>{hint}</small>
    </button>
  );
});

const Single = observer(({ list }: { list: MediaList }) => {
  const item = list.items[0]!;

  async function chooseCover() {
    const cover = await editCover(item.plain);
    if (!cover) return;
    // Merges the result into the item's plain data and, if the new cover is a file on the phone,
    // holds that file.
    item.change(cover);
    CustomSnackBar.showCenterToast("封面已更新");
  }

  return (
    <div className={styles.single}>
      <MediaTile list={list} item={item} isWhole>
        {item.isVideo && !item.work && (
          <button type="button" onClick={() => void chooseCover()}>
            设置封面
          </button>
        )}
      </MediaTile>
    </div>
  );
});
