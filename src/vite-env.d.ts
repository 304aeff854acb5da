interface ImportMetaEnv {
  readonly VITE_API_ROOT?: string;
  readonly VITE_WEB_ROOT?: string;
  readonly VITE_LINK_ROOTS?: string;
  readonly VITE_CHANNEL?: string;
  readonly VITE_SUPPORT_EMAIL?: string;
  readonly VITE_CREATE_HELP_URL?: string;
  readonly VITE_AUTH_PUBLIC_KEY?: string;
  readonly VITE_APP_NAME?: string;
  readonly VITE_APP_VERSION?: string;
  readonly VITE_BUILD_NUMBER?: string;
  readonly VITE_PACKAGE_NAME?: string;
  readonly VITE_STORAGE_DOMAIN?: string;
  readonly VITE_WEB_DOMAIN?: string;
  readonly VITE_STORAGE_BUCKET?: string;
  readonly VITE_STORAGE_SIGNATURE?: string;
  readonly VITE_HOUSE_FILES?: string;
  readonly VITE_GALLERY?: string;
}

/** The list of the pages' files, which `vite.config.ts` makes from the route table. */
declare module "*?pages";

/** The package declares its types only for "hls.js". */
declare module "hls.js/light" {
  export { default } from "hls.js";
}

/** The package's types lack what decodes a picture. */
declare module "libheif-js/libheif-wasm/libheif-bundle.mjs" {
  interface HeifImage {
    is_primary(): boolean;
    get_width(): number;
    get_height(): number;
    display(pixels: ImageData, done: (drawn: ImageData | null) => void): void;
  }
  export default function libheif(): {
    HeifDecoder: new () => { decode(file: ArrayBuffer): HeifImage[] };
  };
}
