import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import styles from "./Picture.module.css";
import { useShowable } from "./useShowable";

type Length = number | string;

export interface PictureLook {
  alt?: string;
  width?: Length;
  height?: Length;
  aspectRatio?: number;
  fit?: "cover" | "contain" | "fill";
  placeholder?: ReactNode;
  errorView?: ReactNode;
  fade?: boolean;
  loading?: "lazy" | "eager";
  className?: string;
  onLoad?: (size: { width: number; height: number }) => void;
}

interface Props extends PictureLook {
  /** An empty text while the address isn't known yet, undefined if there is no picture. */
  src: string | undefined;
  /** The address of the full-size picture, which loads if `src` fails. */
  whole?: string | undefined;
}

/** "arriving" while the picture fades in over the placeholder. */
type Phase = "loading" | "arriving" | "shown";

export function Picture({ src: first, whole = first, fade = true, fit = "cover", ...look }: Props) {
  const image = useRef<HTMLImageElement>(null);
  const [phase, setPhase] = useState<Phase>("loading");
  const [copy] = useState(() => loadedCopy(whole));
  const [src, noteFailure] = useShowable(first, whole);
  const fades = fade && !copy;
  const isBroken = src === undefined;

  // A picture that the browser still has in memory shows at once.
  useLayoutEffect(() => {
    if (image.current?.complete && image.current.naturalWidth > 0) setPhase("shown");
  }, []);

  function show({ naturalWidth, naturalHeight }: HTMLImageElement) {
    if (phase === "loading") setPhase(fades ? "arriving" : "shown");
    look.onLoad?.({ width: naturalWidth, height: naturalHeight });
  }

  function fail() {
    setPhase("loading");
    noteFailure();
  }

  return (
    <span
      className={`${styles.box} ${look.className ?? ""}`}
      style={boxStyle(look)}
      data-phase={phase}
    >
      {isBroken && (look.errorView ?? <span className={styles.broken}>图片加载失败</span>)}
      {!isBroken && phase !== "shown" && (
        <span
          className={styles.waiting}
          onAnimationEnd={(event) => event.target === event.currentTarget && setPhase("shown")}
        >
          {copy ? (
            <img src={copy} alt="" decoding="sync" style={{ objectFit: fit }} />
          ) : (
            (look.placeholder ?? <span className={styles.placeholder} />)
          )}
        </span>
      )}
      {!isBroken && src && (
        <img
          ref={image}
          className={fades ? styles.fading : undefined}
          style={{ objectFit: fit }}
          loading={look.loading}
          // With "async", nothing would show for a moment between the placeholder and the picture.
          decoding={fades ? "async" : "sync"}
          src={src}
          alt={look.alt ?? ""}
          draggable={false}
          onLoad={(event) => show(event.currentTarget)}
          onError={fail}
        />
      )}
    </span>
  );
}

function boxStyle({ width, height, aspectRatio }: PictureLook): CSSProperties {
  const hasOwnSize = width !== undefined || aspectRatio !== undefined;
  return { width: width ?? "100%", height: height ?? (hasOwnSize ? "auto" : "100%"), aspectRatio };
}

/** The address of a copy of the picture that another view has already loaded. */
function loadedCopy(address = ""): string | undefined {
  const [picture] = address.split("#");
  // Only pictures without a query of their own come in several sizes.
  if (!picture || picture.includes("?")) return undefined;
  const text = CSS.escape(picture);
  const copies = document.querySelectorAll<HTMLImageElement>(
    `img:is([src="${text}"], [src^="${text}?"])`,
  );
  return [...copies].find(({ complete, naturalWidth }) => complete && naturalWidth > 0)?.src;
}
