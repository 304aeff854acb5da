import { useEffect, useEffectEvent } from "react";
import { isPassing } from "../api/ApiError";
import { onServersReturn } from "../platform/serversReturn";

/**
 * For what could not be loaded: tries again by itself when the network or the server is back. Each new
 * `failure` waits anew; one that isn't passing is left to the person.
 */
export function useComeback(failure: unknown, retry: () => unknown): void {
  const tryAgain = useEffectEvent(() => void retry());
  useEffect(() => (isPassing(failure) ? onServersReturn(() => tryAgain()) : undefined), [failure]);
}
