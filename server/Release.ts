/**
 * Describes a release of the app, and holds the first one, which reports no update.
 */
export interface Release {
  has_update: boolean;
  version_name: string;
  version_code: number;
  content: string;
  /** If empty, the app updates itself. */
  downloadUrl: string;
  force_update: boolean;
}

export const FIRST_RELEASE: Release = {
  has_update: false,
  version_name: "0.1.0",
  version_code: 1,
  content: "",
  downloadUrl: "",
  force_update: false,
};
