import { Delta } from "quill/core";
import type { Insert } from "./articleRules";

/** The invisible characters that the editor puts around pictures. */
const GUARD = /\uFEFF/g;

/** Reads the editor's content, including a word that is still being composed. */
export function partsIn(editor: Element): Insert[] {
  const parts = new Delta();
  for (const line of editor.childNodes) {
    read(line, parts);
    parts.insert("\n");
  }
  return parts.ops as Insert[];
}

function read(node: Node, parts: Delta): void {
  if (node instanceof Text) parts.insert(node.data.replace(GUARD, ""));
  else if (node instanceof HTMLElement && node.contentEditable === "false")
    parts.insert({ image: node.closest<HTMLElement>("[data-url]")!.dataset.url });
  else for (const child of node.childNodes) read(child, parts);
}
