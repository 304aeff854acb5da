/*
 * Shows a prize's icon if it has one, with the picture drawn for its name as the fallback. An
 * undefined or empty icon gives the drawn picture directly.
 */
import { PlainImage } from "../../../media/PlainImage";
import { square } from "../../../media/ShownSize";
import { lotteryPrizeAsset } from "../prizePictures";

interface Props {
  name: string;
  icon?: string | undefined;
  className?: string | undefined;
}

export function PrizePicture({ name, icon, className }: Props) {
  const drawn = <img className={className} src={lotteryPrizeAsset(name)} alt="" />;
  return icon ? (
    <PlainImage url={icon} shown={square(96)} className={className} fallback={drawn} />
  ) : (
    drawn
  );
}
