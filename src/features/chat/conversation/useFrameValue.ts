import { reaction } from "mobx";
import { useEffect, useEffectEvent, useState } from "react";
import { flushSync } from "react-dom";

/**
 * Follows a value, but updates the view only at the beginning of a frame. A list that grew between two frames
 * would jump under a scrolling finger.
 */
export function useFrameValue<T>(read: () => T): T {
  const [value, setValue] = useState(read);
  const current = useEffectEvent(read);

  useEffect(() => {
    let frame = 0;
    const follow = () => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => {
        const next = current();
        flushSync(() => setValue(() => next));
      });
    };
    const stop = reaction(() => current(), follow, { fireImmediately: true });
    return () => {
      stop();
      cancelAnimationFrame(frame);
    };
  }, []);
  return value;
}
