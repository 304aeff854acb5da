import { useEffect, useState } from "react";
import { session } from "../api/Session";
import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";

/**
 * For pages with private data: closes the page when another user signs in. Gives true once a user is signed
 * in, and also after their login has expired, so that the page stays as it is.
 */
export function useOwnPage(): boolean {
  const page = usePage();
  const [hasOwner, setOwner] = useState(false);
  if (session.isAuthenticated && !hasOwner) setOwner(true);
  useEffect(() => session.onOwnerChange(() => pages.remove(page)), [page]);
  return hasOwner;
}
