import { useEffect, useEffectEvent } from "react";
import { ApiError, isPassing } from "../api/ApiError";
import { session } from "../api/Session";
import { Scope } from "../kernel/Scope";
import { onServersReturn } from "../platform/serversReturn";

const LOGIN_MISSING = 401;

/**
 * For what could not be loaded: tries again by itself when the network or the server is back, or whoever
 * had to log in is signed in. Each new `failure` waits anew; any other is left to the person.
 */
export function useComeback(failure: unknown, retry: () => unknown): void {
  const tryAgain = useEffectEvent(() => void retry());
  useEffect(() => {
    if (isPassing(failure)) return onServersReturn(() => tryAgain());
    if (!(failure instanceof ApiError) || failure.status !== LOGIN_MISSING) return undefined;
    const waiting = new Scope();
    // By then whatever begins anew for each person has done so, and its failure is gone.
    const comeBack = () => session.isAuthenticated && waiting.after(0, () => tryAgain());
    waiting.add(session.onPersonChange(comeBack));
    return () => waiting.end();
  }, [failure]);
}
