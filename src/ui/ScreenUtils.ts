const DESIGN_WIDTH = 375;
/** As in `--dp`: wider screens don't blow things up any further. */
const WIDEST = 480;

/** For sizes that are worked out in code. Style sheets use `--dp` and media queries. */
export const ScreenUtils = {
  /** A length from the design, which is 375 wide, on this screen. */
  scale: (length: number): number => (length * Math.min(innerWidth, WIDEST)) / DESIGN_WIDTH,
  isHorizontalScreen: (): boolean => innerWidth >= innerHeight && innerHeight <= 648,
  isWidthScreen: (): boolean => innerWidth >= 960 && innerHeight >= 648,
  isSmallScreen: (): boolean => innerWidth <= 512 || innerHeight <= 648,
};
