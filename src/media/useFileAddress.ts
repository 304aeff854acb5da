import { useEffect, useState } from "react";
import { readLocalFile } from "../platform/readLocalFile";

/** Returns an address for showing the file. It is empty at first, and undefined if the file can't be read. */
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
