/*
 * Lists the gallery and the logs in development or when `VITE_GALLERY` is set; otherwise the list
 * stays empty.
 */
import type { Route } from "../../kernel/RouteTable";
import { tinted, white } from "./grounds";

export const developerPages: Route[] = [];
if (import.meta.env.DEV || import.meta.env.VITE_GALLERY) {
  const GalleryPage = white(() => import("../gallery/GalleryPage"));
  const LogsPage = tinted(() => import("../../features/developer/logs/LogsPage"));
  developerPages.push(
    { name: "/gallery", build: () => <GalleryPage /> },
    { name: "/logs", build: () => <LogsPage /> },
  );
}
