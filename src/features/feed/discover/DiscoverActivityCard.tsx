/*
 * Turns a campaign into the lead item of the discover grid, with its card and a way to know its
 * height before it is drawn. Joining needs a login and then opens the campaign's page; closing is
 * left to the caller.
 */
import { session } from "../../../api/Session";
import type { MessageActivityEntry } from "../../../api/messages";
import { PlainImage } from "../../../media/PlainImage";
import { coverSize } from "../../../posts/card/shownSizes";
import { activityPage } from "../../../services/activityPage";
import { countLines } from "../../../ui/countLines";
import { Icon } from "../../../ui/Icon";
import { sizesIn } from "../../../ui/sizesIn";
import type { Lead } from "../../../posts/grid/useGridLayout";
import { ActivityView, textsOf } from "./ActivityView";
import styles from "./DiscoverActivityCard.module.css";

/** The lead's id is always the same, so that the next campaign takes the place of the last one. */
export function activityLead(entry: MessageActivityEntry, onClose: () => void): Lead {
  return {
    id: "activity",
    // The grid supplies the column width and text scale, so the height can be worked out again
    // when either changes.
    heightFor: (width, textScale) => activityHeight(entry, width, textScale),
    view: <DiscoverActivityCard entry={entry} onClose={onClose} />,
  };
}

/**
 * Adds up picture, text lines and gaps, and has to stay in step with the card's styles. If the
 * width were 180, the ratio 1.5, the texts 60 high and the space 8, the result would be 120 + 60 +
 * 24 = 204.
 */
function activityHeight(entry: MessageActivityEntry, width: number, textScale: number): number {
  const size = sizesIn(styles, textScale);
  // Text wraps within the width that is left after the space on both sides.
  const room = width - 2 * size("sides");
  const { title, details } = textsOf(entry);
  const texts =
    countLines(title, room, size("titleSize")) * size("titleLine") +
    countLines(details, room, size("detailsSize")) * size("detailsLine");
  return Math.ceil(width / size("pictureRatio") + texts + 3 * size("space"));
}

interface Props {
  entry: MessageActivityEntry;
  onClose: () => void;
}

function DiscoverActivityCard({ entry, onClose }: Props) {
  async function join() {
    // If the login doesn't succeed, nothing opens and the card stays.
    if (!(await session.login())) return;
    const { url, title, backgroundImageUrl } = entry;
    void activityPage.open({ url, title, shareThumbUrl: backgroundImageUrl });
  }

  return (
    <ActivityView
      entry={entry}
      picture={<PlainImage url={entry.backgroundImageUrl} shown={coverSize()} fallback={null} />}
      onJoin={() => void join()}
      closeButton={
        <button type="button" className={styles.close} aria-label="关闭" onClick={onClose}>
          <Icon name="close" size={14} />
        </button>
      }
    />
  );
}
