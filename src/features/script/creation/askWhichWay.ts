import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { describeLosses, lossesBetween, namesOf } from "../../../scripts/losses";
import { ActionSheet, type Choice } from "../../../ui/ActionSheet";
import { withoutStory } from "./applyReply";
import type { Order } from "./Order";
import { hasScenes } from "./scriptProgress";

/** What a sentence is to do. */
export interface Way {
  readonly order: Order;
  /** What the person has let go with it. */
  readonly agreed?: Set<string>;
}

/** For a sentence that may mean several things. Gives nothing to whoever rather says it in another way. */
export function askWhichWay(script: ScriptModel): Promise<Way | undefined> {
  const losses = lossesBetween(script, withoutStory(script));
  const next = script.episodes.find((episode) => !hasScenes(episode));
  const ways: (Choice<Way> | undefined)[] = [
    { label: "只改现有剧本", value: { order: { mode: "edit" } } },
    next && {
      label: `写第 ${next.episodeNumber} 集的场景`,
      value: { order: { mode: "detail", episodeIds: [next.id] } },
    },
    {
      label: "重写整个大纲",
      value: { order: { mode: "overview" }, agreed: new Set(namesOf(losses)) },
      isLoss: true,
    },
  ];
  return ActionSheet.show(
    ways.filter((way) => way !== undefined),
    `这句话是要改剧本，还是重写大纲？\n重写会失去 ${describeLosses(losses)}。`,
  );
}
