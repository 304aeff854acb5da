/** The newest version of the app, as the update check answers. */
export interface Release {
  has_update: boolean;
  version_name: string;
  version_code: number;
  /** The release notes that people read. */
  content: string;
  /** The address of the package. If it is empty, the app reloads the build that this server serves. */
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
