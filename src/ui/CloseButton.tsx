import { usePage } from "../kernel/PageContext";
import { pages } from "../kernel/PageStack";
import { Icon } from "./Icon";

interface Props {
  className?: string | undefined;
  size?: number;
}

/** Closes the page or overlay that it is on, without a result. */
export function CloseButton({ className, size = 24 }: Props) {
  const page = usePage();
  return (
    <button
      type="button"
      className={className}
      aria-label="关闭"
      onClick={() => pages.remove(page)}
    >
      <Icon name="close" size={size} />
    </button>
  );
}
