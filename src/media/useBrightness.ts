import { useEffect, useState } from "react";
import { ImageBrightnessAnalyzer } from "./ImageBrightnessAnalyzer";

/** Returns a picture's brightness once it is measured. Until then, the former picture's value stays. */
export function useBrightness(address: string | undefined): number | undefined {
  const [brightness, setBrightness] = useState<number>();
  useEffect(() => {
    if (!address) return;
    let isWanted = true;
    void ImageBrightnessAnalyzer.analyzeImageBrightness(address).then(
      (measured) => isWanted && setBrightness(measured),
    );
    return () => void (isWanted = false);
  }, [address]);
  return address ? brightness : undefined;
}
