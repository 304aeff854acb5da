import { useEffect } from "react";
import { session } from "../api/Session";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";

/** For a page that shows what is one person's own: it closes as soon as somebody else is there, or nobody. */
export function useCloseForOthers(): void {
  const page = usePage();
  useEffect(() => session.onPersonChange(() => pages.remove(page)), [page]);
}
