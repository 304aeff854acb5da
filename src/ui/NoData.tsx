import type { ReactNode } from "react";
import { messageOf, NetworkError } from "../api/ApiError";
import { S } from "../i18n/S";
import empty from "./assets/empty.svg";
import offline from "./assets/offline.svg";
import unfound from "./assets/unfound.svg";
import styles from "./NoData.module.css";

const PICTURES = { empty, offline, unfound };

interface Props {
  text?: string;
  picture?: keyof typeof PICTURES;
  /** What the person can do about it. */
  children?: ReactNode;
}

/** In place of a list that has nothing to show. */
export function NoData({ text = S.noData, picture = "empty", children }: Props) {
  return (
    <div className={styles.place}>
      <img src={PICTURES[picture]} alt="" width={160} height={120} />
      <p>{text}</p>
      {children}
    </div>
  );
}

interface FailedProps {
  /** What went wrong, where that is known. */
  error?: unknown;
  text?: string;
  onRetry: () => void;
}

/** In place of a list that could not be loaded. */
export function LoadFailed({ error, text, onRetry }: FailedProps) {
  const isOffline = error ? error instanceof NetworkError : !navigator.onLine;
  const advice = isOffline ? "加载失败，请检查网络" : "加载失败，请稍后重试";
  return (
    <NoData
      picture={isOffline ? "offline" : "empty"}
      text={text ?? (error ? messageOf(error) : advice)}
    >
      <button type="button" className={styles.retry} onClick={onRetry}>
        重试
      </button>
    </NoData>
  );
}
