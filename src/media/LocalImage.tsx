import { Picture, type PictureLook } from "./Picture";
import { useFileAddress } from "./useFileAddress";

interface Props extends PictureLook {
  /** What the person picked, or the path of a file that the app itself wrote. Never a text from a server. */
  file: Blob | string;
}

/** A picture on this device. The old one stays until a new one is ready. */
export function LocalImage({ file, ...look }: Props) {
  return <Picture src={useFileAddress(file)} {...look} />;
}
