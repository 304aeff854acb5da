/*
 * While `isStill`, keeps giving the last value from before.
 */
import { useState } from "react";

export function useStill<T>(value: T, isStill: boolean): T {
  const [shown, setShown] = useState(value);
  if (!isStill && shown !== value) setShown(value);
  return isStill ? shown : value;
}
