import { observer } from "mobx-react-lite";
import { lazy, Suspense } from "react";
import type { PublishRowsProps } from "./PublishRowList";
import { isPublishing } from "./PublishTask";

const Rows = lazy(async () => ({ default: (await import("./PublishRowList")).PublishRowList }));

export const PublishRows = observer((props: PublishRowsProps) =>
  isPublishing() ? (
    <Suspense fallback={null}>
      <Rows {...props} />
    </Suspense>
  ) : null,
);
