import { useEffect, useState } from "react";
import { session } from "../api/Session";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";

/**
 * For a page of what is one person's own: it closes as soon as it is for somebody else. Tells whether that
 * person has come. While their login has run out, the page stays as they left it.
 */
export function useOwnPage(): boolean {
  const page = usePage();
  const [hasOwner, setOwner] = useState(false);
  if (session.isAuthenticated && !hasOwner) setOwner(true);
  useEffect(() => session.onOwnerChange(() => pages.remove(page)), [page]);
  return hasOwner;
}
