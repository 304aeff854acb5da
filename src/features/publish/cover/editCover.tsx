import { pages } from "../../../kernel/PageStack";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import type { NewCover } from "./CoverEditorController";
import { CoverEditorPage } from "./CoverEditorPage";

/** Lets the person choose the cover of a video. Gives what changes in its item, or nothing if they leave it. */
export function editCover(item: PublishItem): Promise<NewCover | undefined> {
  return pages.openPage(<CoverEditorPage item={item} />, "slide");
}
