import { observer } from "mobx-react-lite";
import { lazy, Suspense } from "react";
import { isPublishing } from "./PublishTask";

export interface PublishRowsProps {
  /** Leaves out the posts that only the home feed will show. */
  inCircle?: boolean;
}

const Rows = lazy(async () => ({ default: (await import("./PublishRowList")).PublishRowList }));

/** The posts on their way, to stand above a feed. Takes no room while there are none. */
export const PublishRows = observer((props: PublishRowsProps) =>
  isPublishing() ? (
    <Suspense fallback={null}>
      <Rows {...props} />
    </Suspense>
  ) : null,
);
