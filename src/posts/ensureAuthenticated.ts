import { session } from "../api/Session";

/** Whether somebody is signed in. A guest is asked to, for what only members can do. */
export function ensureAuthenticated(): boolean {
  if (!session.isAuthenticated) session.requireLogin();
  return session.isAuthenticated;
}
