import type { ComponentType } from "react";

/**
 * A family of shared views, in the states worth seeing. Each file in this folder that exports one
 * is in the gallery.
 */
export interface GalleryGroup {
  title: string;
  specimens?: Record<string, ComponentType>;
  /** What has to be opened to be seen. The gallery says what it closes with. */
  actions?: Record<string, () => unknown>;
}
