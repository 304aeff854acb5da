import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { usePage, usePageController, usePageEvents } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { DramaVisit } from "../../posts/openPost";
import { haptics } from "../../platform/haptics";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { CommentsSheet, type CommentsStart } from "./components/CommentsSheet";
import { DramaController } from "./DramaController";
import styles from "./DramaPage.module.css";
import { VideoItem } from "./VideoItem";
import type { VideoItemController } from "./VideoItemController";
import { VideoPager } from "./VideoPager";

export const DramaPage = observer((visit: DramaVisit) => {
  const page = usePage();
  const feed = usePageController(() => new DramaController(visit, () => pages.remove(page)));
  usePageEvents({ covered: feed.cover, uncovered: feed.uncover });

  async function showComments(item: VideoItemController, start: CommentsStart) {
    haptics.light();
    feed.setCommenting(true);
    await pages.openOverlay(<CommentsSheet item={item} start={start} />);
    feed.setCommenting(false);
  }

  function build(index: number) {
    const item = feed.itemAt(index);
    if (!item) return <GuestWall />;
    return (
      <VideoItem
        item={item}
        isCommenting={feed.isCommenting && index === feed.index}
        onComments={(start) => void showComments(item, start)}
      />
    );
  }

  return (
    <main className={styles.page}>
      <VideoPager
        index={feed.index}
        count={feed.pageCount}
        isLocked={feed.isCommenting}
        onTurn={feed.turnTo}
        build={build}
      />
      <header className={styles.bar} hidden={feed.isCommenting}>
        <button type="button" aria-label="返回" onClick={() => void pages.back()}>
          <Icon name="back" />
        </button>
        <button type="button" aria-label="搜索" onClick={() => void pages.open("/search")}>
          <Icon name="search" />
        </button>
      </header>
    </main>
  );
});

const GuestWall = () => (
  <div className={styles.wall}>
    <p>登录后查看更多精彩内容</p>
    <GradientButton onClick={() => void session.login()}>立即登录</GradientButton>
  </div>
);
