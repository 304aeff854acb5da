import type { MessageActivityEntry } from "../../../api/messages";
import { drawView } from "../../../ui/drawView";
import { ActivityView } from "./ActivityView";

/** A campaign's card, for the moment before the app is there. */
export const drawActivity = (entry: MessageActivityEntry) =>
  drawView(<ActivityView entry={entry} picture={<img src={entry.backgroundImageUrl} alt="" />} />);
