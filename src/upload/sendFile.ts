import { type PlainFile, plainNameOf } from "../api/PlainFile";
import { checkpointId, checkpoints } from "./checkpoints";
import { mediaTypeOf } from "./fileTypes";
import { OssResumableMultipartUpload } from "./OssResumableMultipartUpload";
import { StorageConnection } from "./StorageConnection";
import { fetchStorageCredentials } from "./StorageCredentials";
import { StoredObject } from "./StoredObject";
import { ensureNetworkForUpload, rememberEndpoint, whileOnline } from "./uploadNetwork";
import { withRetries } from "./withRetries";

export interface UploadOptions {
  /** Aborts the upload, also while it waits for its turn. */
  signal?: AbortSignal | undefined;
  /** Doesn't wait for other uploads. */
  isUrgent?: boolean;
  /** For a file that only an AI run needs. The storage deletes it after the run, or after a day without one. */
  isReference?: boolean;
  /** `sent` never decreases, even if a part has to be sent again. */
  onSendProgress?: ((sent: number, total: number) => void) | undefined;
}

const SMALLEST_IN_PARTS_BYTES = 102_400;

export async function sendFile(
  file: PlainFile,
  accountId: string,
  options: UploadOptions & { signal: AbortSignal },
): Promise<string> {
  const type = mediaTypeOf(file.name)!;
  await ensureNetworkForUpload();
  const name = plainNameOf(file);
  const fetchCredentials = (signal: AbortSignal) =>
    fetchStorageCredentials(name, options.isReference, signal);
  const credentials = await withRetries(() => fetchCredentials(options.signal), options.signal);
  const { bucket, endpoint } = credentials;
  rememberEndpoint(endpoint);

  // A lasting upload must not continue one for an AI run, which the storage deletes.
  const id = (await checkpointId(file, accountId)) + (options.isReference ? ":reference" : "");
  const found = await checkpoints.find(id);
  const checkpoint = found?.bucket === bucket ? found : undefined;
  const { objectKey, fileUrl } = checkpoint ?? credentials;

  await whileOnline(options.signal, async (signal, noteProgress) => {
    const renew = () => fetchCredentials(signal);
    const object = new StoredObject(new StorageConnection(credentials, objectKey, renew, signal));
    let furthest = 0;
    const onProgress = (sent: number) => {
      noteProgress();
      if (sent <= furthest) return;
      furthest = sent;
      options.onSendProgress?.(sent, file.size);
    };
    if (file.size < SMALLEST_IN_PARTS_BYTES) return object.put(file, type, onProgress);
    const upload = new OssResumableMultipartUpload(object, file, type, onProgress);
    return upload.run({ id, bucket, objectKey, fileUrl }, checkpoint);
  });
  return fileUrl;
}
