/**
 * The ratios on offer with their captions, and the one preset.
 */
export const RATIOS = [
  { value: "16:9", caption: "横屏宽屏" },
  { value: "1:1", caption: "正方形" },
  { value: "9:16", caption: "竖屏短视频" },
  { value: "4:3", caption: "传统横屏" },
  { value: "3:4", caption: "传统竖屏" },
] as const;

export const DEFAULT_RATIO: string = "9:16";
