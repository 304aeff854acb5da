import { useEffect, useEffectEvent } from "react";
import { ApiError, isPassing } from "../api/ApiError";
import { session } from "../api/Session";
import { Scope } from "../kernel/Scope";
import { onServersReturn } from "../platform/serversReturn";

const LOGIN_MISSING = 401;

/**
 * Retries a failed request automatically: after a network failure when the server can be reached again, and
 * after a missing login when the user has signed in. Other failures are left to the user.
 */
export function useComeback(failure: unknown, retry: () => unknown): void {
  const tryAgain = useEffectEvent(() => void retry());
  useEffect(() => {
    if (isPassing(failure)) return onServersReturn(() => tryAgain());
    if (!(failure instanceof ApiError) || failure.status !== LOGIN_MISSING) return undefined;
    const waiting = new Scope();
    // Waits until everything that reloads for a new user has begun to, which clears its failure.
    const comeBack = () => session.isAuthenticated && waiting.after(0, () => tryAgain());
    waiting.add(session.onPersonChange(comeBack));
    return () => waiting.end();
  }, [failure]);
}
