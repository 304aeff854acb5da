/** An upload failed for a reason on this device, such as a missing file. */
export class LocalFileError extends Error {
  override readonly name = "LocalFileError";
}
