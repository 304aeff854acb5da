import { observer } from "mobx-react-lite";
import { type FormEvent, useEffect, useRef } from "react";
import { pages } from "../../../kernel/PageStack";
import { Icon } from "../../../ui/Icon";
import type { SearchController } from "../SearchController";
import styles from "./SearchBar.module.css";

/** As many characters as the server takes. */
const LONGEST = 100;

export const SearchBar = observer(({ search }: { search: SearchController }) => {
  const input = useRef<HTMLInputElement>(null);

  useEffect(() => {
    // A reload has brought results to look at.
    if (!search.results) input.current!.focus({ preventScroll: true });
  }, [search]);

  function submit(event: FormEvent) {
    event.preventDefault();
    if (search.text.trim()) input.current!.blur();
    search.search();
  }

  function clear() {
    search.type("");
    input.current!.focus();
  }

  return (
    <form className={styles.bar} role="search" onSubmit={submit}>
      <button type="button" aria-label="返回" onClick={() => void pages.back()}>
        <Icon name="back" />
      </button>
      <label className={styles.field}>
        <Icon name="search" size={18} />
        <input
          ref={input}
          type="search"
          enterKeyHint="search"
          autoComplete="off"
          maxLength={LONGEST}
          placeholder="搜索作品"
          aria-label="搜索作品"
          value={search.text}
          onChange={({ target }) => search.type(target.value)}
        />
        {search.text.trim() && (
          <button type="button" className={styles.clear} aria-label="清空" onClick={clear}>
            <Icon name="clear" size={16} />
          </button>
        )}
      </label>
      <button type="submit" className={styles.submit}>
        搜索
      </button>
    </form>
  );
});
