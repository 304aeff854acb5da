import { useEffect, useState } from "react";
import { ImageBrightnessAnalyzer } from "./ImageBrightnessAnalyzer";

/** Measures how bright a picture is. While the next picture is measured, the last value stays. */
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
