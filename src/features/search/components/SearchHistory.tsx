import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import type { SearchController } from "../SearchController";
import styles from "./SearchHistory.module.css";

export const SearchHistory = observer(({ search }: { search: SearchController }) => {
  const { history, isEditing } = search;
  const { keywords } = history;
  return (
    <section className={styles.panel} aria-labelledby="search-history">
      <header className={styles.title}>
        <h2 id="search-history">历史记录</h2>
        {isEditing ? (
          <>
            <button type="button" onClick={() => void search.forgetAll()}>
              全部删除
            </button>
            <button type="button" className={styles.done} onClick={() => search.editHistory(false)}>
              完成
            </button>
          </>
        ) : (
          <button
            type="button"
            aria-label="删除历史记录"
            disabled={keywords.length === 0}
            onClick={() => search.editHistory(true)}
          >
            <Icon name="delete" size={20} />
          </button>
        )}
      </header>
      {keywords.length === 0 && <p className={styles.none}>暂无搜索记录</p>}
      <ul className={styles.words}>
        {keywords.map((keyword) => (
          <li key={keyword}>
            <button type="button" onClick={() => search.search(keyword)}>
              {keyword}
            </button>
            {isEditing && (
              <button
                type="button"
                className={styles.remove}
                aria-label={`删除${keyword}`}
                onClick={() => search.forget(keyword)}
              >
                <Icon name="close" size={14} />
              </button>
            )}
          </li>
        ))}
      </ul>
    </section>
  );
});
