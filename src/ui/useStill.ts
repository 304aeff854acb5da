import { useState } from "react";

/** The latest value, except while everything must stay as it is. */
export function useStill<T>(value: T, isStill: boolean): T {
  const [shown, setShown] = useState(value);
  if (!isStill && shown !== value) setShown(value);
  return isStill ? shown : value;
}
