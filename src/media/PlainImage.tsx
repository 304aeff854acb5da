import type { ReactNode } from "react";
import { imageAddress } from "./imageAddress";
import { defaultCache } from "./imageCaches";
import { useBroken } from "./useBroken";

interface Props {
  url: string;
  className?: string | undefined;
  /** In its place when it can't be shown. */
  fallback: ReactNode;
  onLoad?: (size: { width: number; height: number }) => void;
}

/**
 * A picture from the web as a single element, for long lists that must scroll smoothly. Its place has
 * a size and a colour of its own, and needs no fading in.
 */
export function PlainImage({ url, className, fallback, onLoad }: Props) {
  const [isBroken, fail] = useBroken(url);
  const address = isBroken ? undefined : imageAddress(url, defaultCache);
  if (!address) return fallback;
  return (
    <img
      // Another picture is another element: the former one would show until it has arrived.
      key={address}
      className={className}
      src={address}
      alt=""
      decoding="async"
      draggable={false}
      onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) =>
        onLoad?.({ width, height })
      }
      onError={fail}
    />
  );
}
