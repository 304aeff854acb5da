import { request } from "../api/request";
import { bestEffort } from "../kernel/bestEffort";

/**
 * Has the storage delete a reference that no run has taken. Not every server has the call, and nobody
 * needs to hear of a failure: what stays is the storage's to delete later.
 */
export function discardReference(fileUrl: string): void {
  bestEffort(request("POST", "/api/v1/oss/discard", { body: { file_url: fileUrl } }));
}
