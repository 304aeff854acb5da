import { type ReactNode, useContext } from "react";
import { imageAddress } from "./imageAddress";
import { PicturesWait } from "./PicturesWait";
import type { ShownSize } from "./ShownSize";
import { useShowable } from "./useShowable";

interface Props {
  url: string;
  shown: ShownSize;
  className?: string | undefined;
  fallback: ReactNode;
  loading?: "lazy";
  onLoad?: (size: { width: number; height: number }) => void;
}

export function PlainImage({ url, shown, className, fallback, loading, onLoad }: Props) {
  const [address, fail] = useShowable(imageAddress(url, shown), imageAddress(url, "whole"));
  const waits = useContext(PicturesWait);
  if (!address) return fallback;
  return (
    <img
      // A new element for each address: otherwise the former picture would show until the next has loaded.
      key={address}
      ref={stopWhenGone}
      className={className}
      src={waits ? undefined : address}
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

/** Browsers go on loading a picture that was taken off the page, while those in sight wait. */
const stopWhenGone = (image: HTMLImageElement) => () =>
  queueMicrotask(() => {
    if (!image.isConnected) image.removeAttribute("src");
  });
