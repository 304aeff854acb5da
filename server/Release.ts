/** The answer to the app's update check. */
export interface Release {
  has_update: boolean;
  version_name: string;
  version_code: number;
  content: string;
  /** The address of the package. If it is empty, the app installs the build that this server serves. */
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
