import { request } from "../api/request";
import { bestEffort } from "../kernel/bestEffort";

/**
 * Asks the storage to delete an upload that no run has used. Not every server has this call, and a failure
 * does no harm: the storage deletes the upload later by itself.
 */
export function discardReference(fileUrl: string): void {
  bestEffort(request("POST", "/api/v1/oss/discard", { body: { file_url: fileUrl } }));
}
