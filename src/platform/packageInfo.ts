/**
 * Describes the app by values fixed at build time, with a default for each variable that isn't
 * set.
 */
export const packageInfo = {
  appName: import.meta.env.VITE_APP_NAME ?? "澜朵",
  version: import.meta.env.VITE_APP_VERSION ?? "0.1.0",
  buildNumber: import.meta.env.VITE_BUILD_NUMBER ?? "1",
  packageName: import.meta.env.VITE_PACKAGE_NAME ?? "nimbo",
} satisfies Record<string, string>;
