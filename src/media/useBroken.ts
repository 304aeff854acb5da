import { useEffect, useState } from "react";

/** Whether the picture at this address failed to come, and what says so. The network's return gives it another try. */
export function useBroken(address: string | undefined): [isBroken: boolean, fail: () => void] {
  const [failed, setFailed] = useState<string>();
  useEffect(() => {
    if (!failed) return;
    const retry = () => setFailed(undefined);
    window.addEventListener("online", retry);
    return () => window.removeEventListener("online", retry);
  }, [failed]);

  return [address !== undefined && address === failed, () => setFailed(address)];
}
