import { Picture, type PictureLook } from "./Picture";
import { useFileAddress } from "./useFileAddress";

interface Props extends PictureLook {
  /** A file, or the path of one that the app itself wrote. Never pass a text from a server. */
  file: Blob | string;
}

export function LocalImage({ file, ...look }: Props) {
  return <Picture src={useFileAddress(file)} {...look} />;
}
