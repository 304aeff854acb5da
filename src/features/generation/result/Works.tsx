/*
 * Shows the state of a generation: waiting, failed or finished. `Outcome` chooses among the three
 * from the controller's state, and a retry in `Failure` calls `follow`, which leads back to
 * waiting. Finished works go into a pager whose position is the controller's `index`, so the
 * counter, the dots and the playing video agree. The stage takes its shape from the requested
 * ratio while waiting, and from the loaded picture afterwards.
 */
import { observer } from "mobx-react-lite";
import type { CSSProperties } from "react";
import { messageOf } from "../../../api/ApiError";
import type { GenerationResult } from "../../../api/generation";
import { ImageViewer } from "../../../media/ImageViewer";
import { usePictureShape } from "../../../media/usePictureShape";
import { MediaKitPlayerWidget } from "../../../player/MediaKitPlayerWidget";
import { GradientButton } from "../../../ui/GradientButton";
import { Icon } from "../../../ui/Icon";
import { SpokenNews } from "../../../ui/SpokenNews";
import { SwipePager } from "../../../ui/SwipePager";
import { useComeback } from "../../../ui/useComeback";
import type { ResultController } from "./ResultController";
import styles from "./Works.module.css";

/**
 * The spoken news stands outside `Outcome`, so it stays mounted while the waiting gives way to the
 * works.
 */
export const Works = observer(({ result }: { result: ResultController }) => (
  <>
    <SpokenNews>
      {result.works.length > 0 && (result.isVideo ? "视频已生成" : "图片已生成")}
    </SpokenNews>
    <Outcome result={result} />
  </>
));

/**
 * The order matters: with neither waiting nor a failure, there is at least one work, which `Shown`
 * relies on.
 */
const Outcome = observer(({ result }: { result: ResultController }) => {
  if (result.isWaiting) return <Waiting result={result} />;
  if (result.failure) return <Failure result={result} />;
  return <Shown result={result} />;
});

/**
 * Needs no observer, since both values come from the visit, which stays the same.
 */
function Waiting({ result: { isVideo, requestedShape } }: { result: ResultController }) {
  return (
    <div
      className={`${styles.stage} ${styles.waiting}`}
      style={inShape(requestedShape)}
      role="status"
    >
      <strong>{isVideo ? "AI正在生成视频..." : "AI正在生成图片..."}</strong>
      <small>可以先去逛逛，完成后在“我的资产”里也能找到</small>
    </div>
  );
}

/**
 * A failure that is over gets no retry button, since following the task again wouldn't help.
 */
const Failure = observer(({ result }: { result: ResultController }) => {
  const { failure, isOver } = result;
  const tryAgain = () => void result.follow();
  useComeback(failure, tryAgain);
  return (
    <div className={styles.failure} role="alert">
      <Icon name="warning" size={44} />
      <strong>{messageOf(failure)}</strong>
      <small>{adviceFor(result)}</small>
      {!isOver && <GradientButton onClick={tryAgain}>重试</GradientButton>}
    </div>
  );
});

/**
 * A refunded run also counts as over, so the refund has to be checked first.
 */
function adviceFor({ isRefunded, isOver }: ResultController): string {
  if (isRefunded) return "未消耗积分，可以修改描述后再试";
  if (isOver) return "可以返回修改后再试";
  return "任务仍可能完成，完成后会出现在“我的资产”里；若失败，积分会退回";
}

const Shown = observer(({ result }: { result: ResultController }) => {
  const { works, index, requestedShape } = result;
  // Exists because `Shown` is rendered with at least one work, and `index` starts at the first.
  const current = works[index]!;
  const { shape, onLoad } = usePictureShape(
    pictureOf(current, result.isVideo),
    "whole",
    requestedShape,
  );
  return (
    <div className={styles.stage} style={inShape(shape)}>
      {/* An invisible copy of the picture, from which its shape is read. */}
      <img
        hidden
        alt=""
        src={pictureOf(current, result.isVideo)}
        onLoad={({ currentTarget: { naturalWidth: width, naturalHeight: height } }) =>
          onLoad({ width, height })
        }
      />
      <SwipePager
        index={index}
        onIndexChange={(at) => result.turnTo(at)}
        pages={works.map((work, at) => ({
          key: work.url,
          // `at` tells each work its own place, which it compares with the current one.
          build: () => <Work work={work} result={result} at={at} />,
        }))}
      />
      {works.length > 1 && (
        <>
          <span className={styles.count}>
            {index + 1} / {works.length}
          </span>
          <span className={styles.dots} aria-hidden>
            {works.map(({ url }, at) => (
              <i key={url} data-current={at === index} />
            ))}
          </span>
        </>
      )}
    </div>
  );
});

interface WorkProps {
  work: GenerationResult;
  result: ResultController;
  at: number;
}

/**
 * Reads `index` itself, so turning the page redraws the works: the video now in view becomes
 * active and the former one stops being so.
 */
const Work = observer(({ work: { url, thumbnailUrl }, result, at }: WorkProps) =>
  result.isVideo ? (
    <MediaKitPlayerWidget
      url={url}
      posterUrl={thumbnailUrl}
      fit="contain"
      loadingText="视频加载中..."
      autoPlay
      active={at === result.index}
    />
  ) : (
    <ImageViewer source={url} shown="whole" alt={`第${at + 1}张`} fit="contain" enableFullscreen />
  ),
);

/**
 * Limits the stage so that extreme shapes still fit. 9:16 (0.5625) and 16:9 (about 1.78) pass
 * unchanged, while 21:9 (about 2.33) becomes 1.8. Without a shape, it is 3:4.
 */
const inShape = (shape = 3 / 4) =>
  ({ "--shape": Math.min(Math.max(shape, 0.56), 1.8) }) as CSSProperties;

/**
 * A video is represented by its thumbnail, since an image element can't read the video's address.
 */
const pictureOf = ({ url, thumbnailUrl }: GenerationResult, isVideo: boolean) =>
  isVideo ? (thumbnailUrl ?? "") : url;
