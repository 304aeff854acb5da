/**
 * Draws path data from a 24 by 24 box as a decorative icon in the text colour, filled or hollow.
 */
interface Props {
  outline: string;
  isFilled: boolean;
  size?: number;
}

export function FillableIcon({ outline, isFilled, size = 20 }: Props) {
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill={isFilled ? "currentColor" : "none"}
      stroke="currentColor"
      strokeWidth={1.7}
      strokeLinejoin="round"
    >
      <path d={outline} />
    </svg>
  );
}
