import { pages } from "../kernel/PageStack";
import { Icon } from "./Icon";

interface Props {
  onBack?: (() => void) | undefined;
}

/** The styles of the surrounding element set the button's size. */
export const BackButton = ({ onBack = () => void pages.back() }: Props) => (
  <button type="button" aria-label="返回" onClick={onBack}>
    <Icon name="back" />
  </button>
);
