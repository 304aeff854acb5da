import { observer } from "mobx-react-lite";
import { lazy, Suspense } from "react";
import type { PublishRowsProps } from "./PublishRowList";
import { useStill } from "../../ui/useStill";
import { isPublishing } from "./PublishTask";

const Rows = lazy(async () => ({ default: (await import("./PublishRowList")).PublishRowList }));

/** Stays once it was needed, since the last row takes a moment to glide away. */
export const PublishRows = observer((props: PublishRowsProps) => {
  const isNeeded = isPublishing();
  return useStill(isNeeded, !isNeeded) ? (
    <Suspense fallback={null}>
      <Rows {...props} />
    </Suspense>
  ) : null;
});
