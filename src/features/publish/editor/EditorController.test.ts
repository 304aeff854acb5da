/*
 * Checks that the AI declaration follows the media until the author declares something, using an
 * in-memory database for storage.
 */
import "fake-indexeddb/auto";
import { expect, it } from "vitest";
import { GStorage } from "../../../storage/GStorage";

const URL = "https://a/1.jpg";

it("declares a post as AI-made while it holds generated works, unless its author decides otherwise", async () => {
  await GStorage.init();
  // Imported here and not at the top, so that the module first runs after storage is ready.
  const { EditorController } = await import("./EditorController");
  const originalContent = { generationType: "ai_photo", images: [URL] };
  const editor = new EditorController({ originalContent }, () => {});
  expect(editor.written).toMatchObject({ is_ai: 0, media_items: [{ is_generated: true }] });

  await editor.media.remove(editor.media.items[0]!);
  expect(editor.written.is_ai).toBe(1);
  editor.declare(0);
  expect(editor.written.is_ai).toBe(0);
});
