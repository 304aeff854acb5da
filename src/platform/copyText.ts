/**
 * Copies a text, and returns whether that worked: browsers may refuse, and have no clipboard over plain HTTP.
 * Safari copies only during a tap, but accepts a promise of a text that is still loading.
 */
export async function copyText(text: string | Promise<string>): Promise<boolean> {
  try {
    if (typeof text === "string") await navigator.clipboard.writeText(text);
    else await navigator.clipboard.write([new ClipboardItem({ "text/plain": asBlob(text) })]);
    return true;
  } catch {
    return false;
  }
}

const asBlob = async (text: Promise<string>) => new Blob([await text], { type: "text/plain" });
