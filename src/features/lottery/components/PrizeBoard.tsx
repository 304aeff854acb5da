/*
 * Draws the prizes as a grid of cells and plays the run of the light over them. The controller
 * hands in a run, and an effect turns it into one animation per cell with the frames from
 * glowOf().
 */
import { observer } from "mobx-react-lite";
import { Fragment, useEffect, useRef } from "react";
import type { LotteryPrize } from "../../../api/lottery";
import board from "../assets/board.svg";
import lights from "../assets/lights.svg";
import { wordsOf } from "../lotteryTexts";
import { lotteryPrizeAsset } from "../prizePictures";
import { glowOf, type LightRun } from "../runningLight";
import styles from "./PrizeBoard.module.css";

/**
 * Prizes beyond the ninth aren't drawn.
 */
const CELLS = 9;

interface Props {
  prizes: readonly LotteryPrize[];
  run: LightRun | undefined;
}

/** The browser animates the light on its own, so a busy page can't interrupt it. */
export const PrizeBoard = observer(({ prizes, run }: Props) => {
  const grid = useRef<HTMLOListElement>(null);

  useEffect(() => {
    if (!run) return;
    // Each cell has one i element, in the order of the prizes, so its index is the cell number.
    // The forwards fill keeps the last frame, and so the final glow, until the animation is
    // cancelled.
    const glows = [...grid.current!.querySelectorAll("i")].map((glow, cell) =>
      glow.animate(glowOf(run, cell), { duration: run.durationMs, fill: "forwards" }),
    );
    // Without this the kept last frame would still glow after the run has ended.
    return () => glows.forEach((glow) => glow.cancel());
  }, [run]);

  return (
    <div className={styles.board} data-running={run !== undefined}>
      <img src={board} alt="" />
      <img className={styles.lights} src={lights} alt="" />
      <img className={styles.lights} src={lights} alt="" />
      <ol ref={grid}>
        {prizes.slice(0, CELLS).map(({ id, name }) => (
          <li key={id}>
            <img src={lotteryPrizeAsset(name)} alt="" />
            <span>
              {wordsOf(name).map((word, place) => (
                <Fragment key={place}>
                  {word}
                  <wbr />
                </Fragment>
              ))}
            </span>
            <i />
          </li>
        ))}
      </ol>
    </div>
  );
});
