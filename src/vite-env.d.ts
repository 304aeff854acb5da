interface ImportMetaEnv {
  readonly VITE_API_ROOT?: string;
  readonly VITE_WEB_ROOT?: string;
  readonly VITE_LINK_ROOTS?: string;
  readonly VITE_CHANNEL?: string;
  readonly VITE_SUPPORT_EMAIL?: string;
  readonly VITE_AUTH_PUBLIC_KEY?: string;
  readonly VITE_APP_VERSION?: string;
  readonly VITE_STORAGE_SIGNATURE?: string;
}

/** The list of pages that `vite.config.ts` takes out of the route table. */
declare module "*?pages";

/** The package has its types only under its own name. */
declare module "hls.js/light" {
  export { default } from "hls.js";
}
