import { observer } from "mobx-react-lite";
import { useState } from "react";
import { summaryOf } from "../../../api/scripts/projects";
import { OneAtATime } from "../../../kernel/OneAtATime";
import { Icon } from "../../../ui/Icon";
import { missingForProduction } from "../missingForProduction";
import { openPostProduction } from "./openPostProduction";
import styles from "./PostProductionButton.module.css";
import type { Studio } from "./ScriptCreationController";

interface Props {
  studio: Studio;
  hasLabel: boolean;
}

/** Never disabled, since a tap also tells what is still missing. */
export const PostProductionButton = observer(({ studio: { work }, hasLabel }: Props) => {
  const [opening] = useState(() => new OneAtATime());
  return (
    <button
      type="button"
      className={styles.button}
      data-ready={missingForProduction(summaryOf(work.script)) === ""}
      aria-label="后期制作"
      onClick={() => void opening.run(() => openPostProduction(work))}
    >
      <Icon name="film" />
      {hasLabel && "后期制作"}
    </button>
  );
});
