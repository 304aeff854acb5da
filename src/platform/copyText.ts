/** Call this during a tap, with a promise if the text is still loading. */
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
