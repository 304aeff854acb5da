import { useEffect, useState } from "react";

/**
 * The first of a picture's addresses that hasn't failed, none if all have, and what says that it has. The
 * network's return gives each another try.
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
