/*
 * Draws a saved draft as a card like those of published posts. The draft is looked up by id on
 * each render, turned into a card by `cardOfDraft`, and given the user's current name and avatar.
 * A tap opens the draft in its editor or, during a selection, selects it.
 */
import { observer } from "mobx-react-lite";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { UniversalImage } from "../../../media/UniversalImage";
import { useFileAddress } from "../../../media/useFileAddress";
import { coverSize } from "../../../posts/card/shownSizes";
import { articlePage } from "../../../posts/publish/articlePage";
import { CardView } from "../../../posts/card/CardView";
import { editorPage } from "../../../posts/publish/editorPage";
import { postIn } from "../../../posts/publish/draftOf";
import { mainItemOf, pictureOf } from "../../../posts/publish/PublishRequest";
import { type Draft, postDrafts } from "../../../saved/postDrafts";
import { CircleSelectionBadge } from "../../../ui/CircleSelectionBadge";
import { formatDateTime } from "../../../ui/format/formatDateTime";
import { Icon } from "../../../ui/Icon";
import { cardOfDraft } from "./cardOfDraft";
import styles from "./DraftCard.module.css";
import type { MyController } from "./MyController";
import { ownFace } from "../../../services/ownFace";

export const DraftCard = observer(({ my, id }: { my: MyController; id: string }) => {
  const draft = postDrafts.latestFirst().find((one) => one.id === id);
  // The draft may be deleted while its card is still mounted.
  if (!draft) return null;
  const face = cardOfDraft(draft);
  const { name, avatarUrl } = ownFace();
  const isArticle = draft.original_content?.editor_type === "long_article";
  const { selection } = my;
  // Undefined means that no selection is going on, and hides the circle. False shows an empty one.
  const isSelected = selection.isOn ? selection.has(face) : undefined;

  function open() {
    // The same `face` serves `has` and `toggle`, so the circle shows what a tap has changed.
    if (selection.isOn) selection.toggle(face);
    else void (isArticle ? articlePage : editorPage).open({ draftId: id });
  }

  return (
    <CardView
      item={{ ...face, author: { ...face.author, name } }}
      onOpen={open}
      isSelected={isSelected}
      cover={<DraftPicture draft={draft} />}
      avatar={<CustomAvatar url={avatarUrl} name={name} size={20} />}
      badge={
        <>
          {isArticle && <span className={styles.article}>长文</span>}
          {isSelected !== undefined && <CircleSelectionBadge selected={isSelected} />}
        </>
      }
      counts={<time>{withoutYear(formatDateTime(draft.updated_at))}</time>}
    />
  );
});

/** "03-07 09:05" of "2025-03-07 09:05:00". */
const withoutYear = (time: string) => time.slice(5, -3);

/**
 * Tries the main item's picture first, then the first frame of its file, then the draft's words,
 * and at last an icon. The words or the icon also replace a picture that fails to load.
 */
function DraftPicture({ draft }: { draft: Draft }) {
  const first = mainItemOf(postIn(draft).items);
  const picture = first && pictureOf(first);
  // Text of blanks alone becomes empty, and so leads to the icon.
  const words = draft.content?.trim();
  const nothing = words ? (
    <span className={styles.words}>{words}</span>
  ) : (
    <Icon name="write" size={36} />
  );
  return (
    <span className={styles.picture}>
      {picture && <UniversalImage source={picture} shown={coverSize()} isOwn errorView={nothing} />}
      {!picture && first?.path && <FirstFrame path={first.path} />}
      {!picture && !first?.path && nothing}
    </span>
  );
}

function FirstFrame({ path }: { path: string }) {
  const address = useFileAddress(path);
  // The fragment seeks to just after the start, which gets browsers to draw a frame even though
  // only metadata is preloaded. Nothing is drawn while there is no address.
  return address ? <video src={`${address}#t=0.001`} preload="metadata" muted playsInline /> : null;
}
