import type { ReactNode } from "react";
import { imageAddress } from "./imageAddress";
import type { ShownSize } from "./ShownSize";
import { useShowable } from "./useShowable";

interface Props {
  url: string;
  shown: ShownSize;
  className?: string | undefined;
  /** In its place when it can't be shown. */
  fallback: ReactNode;
  loading?: "lazy";
  onLoad?: (size: { width: number; height: number }) => void;
}

/**
 * A picture from the web as a single element, for long lists that must scroll smoothly. Its place has
 * a size and a colour of its own, and needs no fading in.
 */
export function PlainImage({ url, shown, className, fallback, loading, onLoad }: Props) {
  const [address, fail] = useShowable(imageAddress(url, shown), imageAddress(url, "whole"));
  if (!address) return fallback;
  return (
    <img
      // Another picture is another element: the former one would show until it has arrived.
      key={address}
      className={className}
      src={address}
      alt=""
      loading={loading}
      decoding="async"
      draggable={false}
      onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) =>
        onLoad?.({ width, height })
      }
      onError={fail}
    />
  );
}
