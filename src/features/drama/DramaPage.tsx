import { observer } from "mobx-react-lite";
import { usePageController, usePageEvents } from "../../kernel/PageContext";
import type { DramaVisit } from "../../posts/openPost";
import { DramaController } from "./DramaController";
import styles from "./DramaPage.module.css";
import { VideoItem } from "./VideoItem";
import { VideoPager } from "./VideoPager";

export const DramaPage = observer((visit: DramaVisit) => {
  const feed = usePageController(() => new DramaController(visit));
  usePageEvents({ covered: feed.cover, uncovered: feed.uncover });

  return (
    <main className={styles.page}>
      <VideoPager
        index={feed.index}
        count={feed.pageCount}
        isLocked={false}
        onTurn={feed.turnTo}
        build={(index) => {
          const item = feed.itemAt(index);
          return item ? <VideoItem item={item} /> : null;
        }}
      />
    </main>
  );
});
