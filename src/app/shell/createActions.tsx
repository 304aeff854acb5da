import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import { editorPage } from "../../posts/editorPage";
import { contentOf, pickAssets } from "../../posts/pickAssets";
import { PlainPage } from "../../ui/PlainPage";
import { CreateActionSheet } from "./CreateActionSheet";

/** The create button: a guest logs in first, then the sheet offers the ways to begin. */
export async function startCreating(): Promise<void> {
  if (!(await session.login())) return;
  const begin = await pages.openOverlay<() => void>(<CreateActionSheet />);
  begin?.();
}

export async function publishFromAssets(): Promise<void> {
  const [asset] = await pickAssets(1);
  if (asset) void editorPage.open({ fromAssets: true, originalContent: contentOf(asset) });
}

export function publishFromAlbum(): void {
  void pages.openPage(<PlainPage title="从相册中发表" />);
}
