/*
 * Retries after a failure: a passing one when `onServersReturn` calls back, a 401 when the person
 * changes and the session is authenticated.
 */
import { useEffect, useEffectEvent } from "react";
import { ApiError, isPassing } from "../api/ApiError";
import { session } from "../api/Session";
import { Scope } from "../kernel/Scope";
import { onServersReturn } from "../platform/serversReturn";

const LOGIN_MISSING = 401;

export function useComeback(failure: unknown, retry: () => unknown): void {
  // Calls the `retry` of the latest render, so the effect needn't subscribe again when only that
  // function changes.
  const tryAgain = useEffectEvent(() => void retry());
  useEffect(() => {
    if (isPassing(failure)) return onServersReturn(() => tryAgain());
    if (!(failure instanceof ApiError) || failure.status !== LOGIN_MISSING) return undefined;
    const waiting = new Scope();
    // Waits a moment. If the view reloads by itself, no retry is needed.
    const comeBack = () => session.isAuthenticated && waiting.after(0, () => tryAgain());
    waiting.add(session.onPersonChange(comeBack));
    return () => waiting.end();
  }, [failure]);
}
