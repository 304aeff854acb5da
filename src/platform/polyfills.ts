/** Adds browser functions that Safari 16.4 lacks. */
export function addPolyfills(): void {
  URL.canParse ??= canParse;
  AbortSignal.any ??= any;
}

function canParse(url: string | URL, base?: string | URL): boolean {
  try {
    return Boolean(new URL(url, base));
  } catch {
    return false;
  }
}

function any(signals: readonly AbortSignal[]): AbortSignal {
  const first = new AbortController();
  // If several signals have already ended, the first in the list gives the reason, since a second
  // abort changes nothing.
  for (const signal of signals) {
    const end = () => first.abort(signal.reason);
    if (signal.aborted) end();
    else signal.addEventListener("abort", end, { signal: first.signal });
  }
  return first.signal;
}
