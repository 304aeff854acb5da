import { useEffect, useState } from "react";

/**
 * Returns the first address that hasn't failed to load, and a function that reports it as failed. When the
 * network returns, begins again with the first address.
 */
export function useShowable(
  ...addresses: readonly (string | undefined)[]
): [address: string | undefined, fail: () => void] {
  const [failed, setFailed] = useState<readonly (string | undefined)[]>([]);
  const hasFailed = failed.length > 0;
  useEffect(() => {
    if (!hasFailed) return;
    const retry = () => setFailed([]);
    window.addEventListener("online", retry);
    return () => window.removeEventListener("online", retry);
  }, [hasFailed]);

  const address = addresses.find((each) => !failed.includes(each));
  return [address, () => setFailed((earlier) => [...earlier, address])];
}
