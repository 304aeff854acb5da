/*
 * Shows a picture over a line of text for places without content. `LoadFailed` builds on `NoData`:
 * it picks the picture and text for an error and adds a retry button.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { messageOf, NetworkError } from "../api/ApiError";
import { S } from "../i18n/S";
import empty from "./assets/empty.svg";
import offline from "./assets/offline.svg";
import unfound from "./assets/unfound.svg?no-inline";
import styles from "./NoData.module.css";
import { useComeback } from "./useComeback";

const PICTURES = { empty, offline, unfound };

interface Props {
  text?: string;
  picture?: keyof typeof PICTURES;
  children?: ReactNode;
}

export const NoData = observer(({ text = S.noData, picture = "empty", children }: Props) => (
  <div className={styles.place}>
    <img src={PICTURES[picture]} alt="" width={160} height={120} />
    <p>{text}</p>
    {children}
  </div>
));

interface FailedProps {
  error?: unknown;
  text?: string;
  onRetry: () => void;
}

/**
 * Made once, outside the component, so that `useComeback` gets the same object at each render.
 */
const OFFLINE = new NetworkError("加载失败，请检查网络");

export function LoadFailed({ error, text, onRetry }: FailedProps) {
  // Without an error from the caller, being offline counts as a network failure. If the browser is
  // online, `failure` stays undefined and the general text shows.
  const failure = error ?? (navigator.onLine ? undefined : OFFLINE);
  useComeback(failure, onRetry);
  return (
    <NoData
      picture={failure instanceof NetworkError ? "offline" : "empty"}
      text={text ?? (failure ? messageOf(failure) : "加载失败，请稍后重试")}
    >
      <button type="button" className={styles.retry} onClick={onRetry}>
        重试
      </button>
    </NoData>
  );
}
