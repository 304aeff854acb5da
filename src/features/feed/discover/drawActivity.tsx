import type { MessageActivityEntry } from "../../../api/messages";
import { imageAddress } from "../../../media/imageAddress";
import { coverSize } from "../../../posts/card/shownSizes";
import { drawView } from "../../../ui/drawView";
import { ActivityView } from "./ActivityView";

/** A campaign's card, for the moment before the app is there. */
export const drawActivity = (entry: MessageActivityEntry) =>
  drawView(
    <ActivityView
      entry={entry}
      picture={<img src={imageAddress(entry.backgroundImageUrl, coverSize())} alt="" />}
    />,
  );
