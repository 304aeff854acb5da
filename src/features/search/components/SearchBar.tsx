import { observer } from "mobx-react-lite";
import { type FormEvent, useEffect, useRef } from "react";
import { BackButton } from "../../../ui/BackButton";
import { SearchField } from "../../../ui/SearchField";
import type { SearchController } from "../SearchController";
import styles from "./SearchBar.module.css";

/** The server refuses longer search words. */
const LONGEST = 100;

export const SearchBar = observer(({ search }: { search: SearchController }) => {
  const input = useRef<HTMLInputElement>(null);

  useEffect(() => {
    if (!search.results) input.current!.focus({ preventScroll: true });
  }, [search]);

  function submit(event: FormEvent) {
    event.preventDefault();
    if (search.text.trim()) input.current!.blur();
    search.search();
  }

  return (
    <form className={styles.bar} role="search" onSubmit={submit}>
      <BackButton />
      <SearchField
        label="搜索作品"
        value={search.text}
        onChange={(text) => search.type(text)}
        longest={LONGEST}
        input={input}
      />
      <button type="submit" className={styles.submit} disabled={!search.text.trim()}>
        搜索
      </button>
    </form>
  );
});
