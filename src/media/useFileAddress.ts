import { useEffect, useState } from "react";
import { readLocalFile } from "../platform/readLocalFile";

/** An address for a file on this device, as long as the view is there. Empty until it is known, none if there is no file. */
export function useFileAddress(file: Blob | string): string | undefined {
  const [address, setAddress] = useState<string | undefined>("");

  useEffect(() => {
    let isCurrent = true;
    let made: string | undefined;
    void open(file).then((content) => {
      if (!isCurrent) return;
      made = content && URL.createObjectURL(content);
      setAddress(made);
    });
    return () => {
      isCurrent = false;
      if (made) URL.revokeObjectURL(made);
    };
  }, [file]);

  return address;
}

async function open(file: Blob | string): Promise<Blob | undefined> {
  return typeof file === "string" ? readLocalFile(file).catch(() => undefined) : file;
}
