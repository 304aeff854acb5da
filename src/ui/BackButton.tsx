import { pages } from "../kernel/PageStack";
import { Icon } from "./Icon";

interface Props {
  /** For pages that have steps of their own. */
  onBack?: (() => void) | undefined;
}

/** Its size comes from the styles of the bar that it is in. */
export const BackButton = ({ onBack = () => void pages.back() }: Props) => (
  <button type="button" aria-label="返回" onClick={onBack}>
    <Icon name="back" />
  </button>
);
