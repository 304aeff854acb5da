import type { MessageActivityEntry } from "../../../api/messages";
import { imageAddress } from "../../../media/imageAddress";
import { coverSize } from "../../../posts/card/shownSizes";
import { drawView } from "../../../ui/drawView";
import { ActivityView } from "./ActivityView";

/** Draws a campaign's card without React, to show it before the app has started. */
export const drawActivity = (entry: MessageActivityEntry) =>
  drawView(
    <ActivityView
      entry={entry}
      picture={<img src={imageAddress(entry.backgroundImageUrl, coverSize())} alt="" />}
    />,
  );
