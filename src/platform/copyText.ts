/**
 * Answers whether the text is there: a browser may refuse, and knows no clipboard on a plain http address.
 * Safari copies only during a tap, but then also takes a text that is still to come.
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
