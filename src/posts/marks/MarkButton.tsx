import { type CSSProperties, type ReactNode, useState } from "react";
import { haptics } from "../../platform/haptics";

interface Props {
  label: string;
  count: number;
  /** The count as the place writes it. */
  countText: string;
  isOn: boolean;
  onTap: () => Promise<void>;
  feel?: keyof typeof haptics;
  className?: string | undefined;
  style?: CSSProperties | undefined;
  children: ReactNode;
}

/** A mark on a post, with how many have set it. It beats when the person sets it, not when it comes set. */
export function MarkButton({
  label,
  count,
  countText,
  isOn,
  onTap,
  feel = "light",
  ...look
}: Props) {
  const { className, style, children } = look;
  const [wasTapped, setTapped] = useState(false);

  function tap() {
    haptics[feel]();
    setTapped(true);
    void onTap();
  }

  return (
    <button
      type="button"
      className={className}
      aria-label={`${label} ${count}`}
      aria-pressed={isOn}
      data-beats={wasTapped && isOn}
      style={style}
      onClick={tap}
    >
      {children}
      <span>{countText}</span>
    </button>
  );
}
