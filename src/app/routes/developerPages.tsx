import type { Route } from "../../kernel/RouteTable";
import { lazyPage } from "../../ui/lazyPage";

export const developerPages: Route[] = [];
if (import.meta.env.DEV || import.meta.env.VITE_GALLERY) {
  const GalleryPage = lazyPage(() => import("../gallery/GalleryPage"));
  const LogsPage = lazyPage(() => import("../../features/developer/logs/LogsPage"));
  developerPages.push(
    { name: "/gallery", build: () => <GalleryPage /> },
    { name: "/logs", build: () => <LogsPage /> },
  );
}
