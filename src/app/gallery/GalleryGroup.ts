import type { ComponentType } from "react";

/** The gallery shows every group that a `.tsx` file in this folder exports. */
export interface GalleryGroup {
  title: string;
  specimens?: Record<string, ComponentType>;
  actions?: Record<string, () => unknown>;
}
