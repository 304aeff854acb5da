import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { S } from "../../i18n/S";
import { usePageController } from "../../kernel/PageContext";
import { PullSpace } from "../../ui/PullSpace";
import { TitleBar } from "../../ui/TitleBar";
import { CacheCleanController } from "./CacheCleanController";
import styles from "./CacheCleanPage.module.css";

export const CacheCleanPage = observer(() => {
  const cache = usePageController(() => new CacheCleanController());
  const scroller = useRef<HTMLElement>(null);

  return (
    <main ref={scroller} className={styles.page}>
      <TitleBar title={S.clearCache} />
      <PullSpace pull={cache.pull} scroller={scroller}>
        <div className={styles.card}>
          <div>
            <p>{S.cacheSectionLabel}</p>
            <strong>{cache.size ?? S.cacheSizeLoading}</strong>
            <p>{S.clearCacheDescription}</p>
          </div>
          <button
            type="button"
            className={styles.clean}
            disabled={cache.cleaning.isBusy}
            onClick={cache.clean}
          >
            {cache.cleaning.isBusy ? S.clearingProgress : S.cacheCleanButton}
          </button>
        </div>
      </PullSpace>
    </main>
  );
});
