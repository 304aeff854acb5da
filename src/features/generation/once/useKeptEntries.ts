import { useEffect, useEffectEvent, useState } from "react";
import { messageOf } from "../../../api/ApiError";
import { bestEffort } from "../../../kernel/bestEffort";
import { usePage } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { ownCopies } from "../../../upload/ownCopies";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";

/** Typing pauses often enough. */
const KEEP_AFTER_MS = 300;

interface Pictured {
  /** Paths of the phone's copies, by their places in the form. */
  readonly pictures: readonly (string | undefined)[];
  readonly prompt?: string;
}

/** What a page's form holds. A reload gives it back as `kept`. */
export function useKeptEntries<Entries extends Pictured>(begin: () => Entries) {
  const page = usePage();
  const [entries, setEntries] = useState(begin);
  const edit = (changes: Partial<Entries>) => setEntries((current) => ({ ...current, ...changes }));

  const { pictures, prompt } = entries;
  const isBegun = useEffectEvent(() => Boolean(prompt) || pictures.some(Boolean));
  useEffect(() => page.stayWhile(() => isBegun()), [page]);

  useEffect(() => {
    const timer = setTimeout(() => pages.keep(page, { kept: entries }), KEEP_AFTER_MS);
    return () => clearTimeout(timer);
  }, [page, entries]);

  useEffect(() => {
    const dropLost = (copies: readonly string[]) =>
      setEntries((current) => ({
        ...current,
        pictures: current.pictures.map((path) =>
          path && copies.includes(path) ? path : undefined,
        ),
      }));
    bestEffort(ownCopies.list().then(dropLost));
  }, []);

  return [entries, edit] as const;
}

/** Puts a picture where the run and a reload find it. */
export async function keepPicture(picture: File): Promise<string | undefined> {
  try {
    return await ownCopies.keep(picture);
  } catch (error) {
    CustomSnackBar.showCenterToast(`图片选择失败: ${messageOf(error)}`);
    return undefined;
  }
}
