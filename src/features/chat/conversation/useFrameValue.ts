import { reaction } from "mobx";
import { useEffect, useEffectEvent, useState } from "react";
import { flushSync } from "react-dom";

/**
 * A value that views follow at the beginning of a frame, and never between two. A list that gets longer
 * at its top while a finger moves it would jump otherwise: the browser adds the finger's way to the place
 * that the list had in the last frame.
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
