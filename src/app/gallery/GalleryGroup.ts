import type { ComponentType } from "react";

/** The gallery shows every group that a `.tsx` file in this folder exports. */
export interface GalleryGroup {
  title: string;
  specimens?: Record<string, ComponentType>;
  /**
   * Views that have to be opened first, such as dialogs. The gallery shows the result with which they close.
   */
  actions?: Record<string, () => unknown>;
}
