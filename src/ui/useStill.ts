import { useState } from "react";

/** Gives the latest value but, while `isStill` is true, the value from before. */
export function useStill<T>(value: T, isStill: boolean): T {
  const [shown, setShown] = useState(value);
  if (!isStill && shown !== value) setShown(value);
  return isStill ? shown : value;
}
