/** The newest build, as the makers announce it. */
export interface Release {
  has_update: boolean;
  version_name: string;
  version_code: number;
  /** What is new, for people to read. */
  content: string;
  /** Where its package lies. Without one, the app fetches the build that this server serves. */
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
