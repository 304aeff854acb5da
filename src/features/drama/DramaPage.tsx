import { observer } from "mobx-react-lite";
import type { ReactElement } from "react";
import { session } from "../../api/Session";
import { usePage, usePageController, usePageEvents } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { DramaVisit } from "../../posts/openPost";
import { haptics } from "../../platform/haptics";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { CommentsSheet } from "./components/CommentsSheet";
import { DramaFullscreenOverlay } from "./components/DramaFullscreenOverlay";
import { DramaController, type FeedMode } from "./DramaController";
import styles from "./DramaPage.module.css";
import { VideoItem } from "./VideoItem";
import { VideoPager } from "./VideoPager";

export const DramaPage = observer((visit: DramaVisit) => {
  const page = usePage();
  const feed = usePageController(() => new DramaController(visit, () => pages.remove(page)));
  usePageEvents({ covered: feed.cover, uncovered: feed.uncover });

  async function showIn(mode: FeedMode, overlay: ReactElement) {
    haptics.light();
    feed.setMode(mode);
    await pages.openOverlay(overlay);
    feed.setMode("watching");
  }

  function build(index: number) {
    const item = feed.itemAt(index);
    if (!item) return <GuestWall />;
    return (
      <VideoItem
        item={item}
        mode={index === feed.index ? feed.mode : "watching"}
        onComments={(start) =>
          void showIn("commenting", <CommentsSheet item={item} start={start} />)
        }
        onFullscreen={() => void showIn("fullscreen", <DramaFullscreenOverlay item={item} />)}
      />
    );
  }

  return (
    <main className={styles.page}>
      <VideoPager
        index={feed.index}
        count={feed.pageCount}
        isLocked={feed.mode !== "watching"}
        onTurn={feed.turnTo}
        build={build}
      />
      <header className={styles.bar} hidden={feed.mode !== "watching"}>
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
