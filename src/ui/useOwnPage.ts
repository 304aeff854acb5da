import { useEffect, useState } from "react";
import { session } from "../api/Session";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";

/**
 * For pages with private data: closes the page when its user signs out in this tab, or when another one signs
 * in. Gives true once a user has signed in, even if the login expires later.
 */
export function useOwnPage(): boolean {
  const page = usePage();
  const [hasOwner, setOwner] = useState(false);
  if (session.isAuthenticated && !hasOwner) setOwner(true);
  useEffect(() => session.onOwnerChange(() => pages.remove(page)), [page]);
  return hasOwner;
}
