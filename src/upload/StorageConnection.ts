/*
 * Sends signed requests about one object to the storage. A call passes through three layers:
 * retries on the outside, then one renewal of refused credentials, and innermost a single signed
 * request. The calls of a connection share its credentials, so parts sent side by side gain from
 * the same renewal. The abort signal goes to the retries as well as to the request.
 */
import { askForTime, now } from "../kernel/clock";
import { type Answer, sendRequest } from "./sendRequest";
import { signV1 } from "./signV1";
import { signV4 } from "./signV4";
import { bucketAddress } from "./storageAddress";
import type { StorageCredentials } from "./StorageCredentials";
import { isCredentialError, refusalIn, xmlText } from "./storageReplies";
import { encodePath, encodeQuery } from "./UnsignedRequest";
import { withRetries } from "./withRetries";

export interface StorageCall {
  readonly method: "GET" | "HEAD" | "PUT" | "POST";
  readonly query?: Readonly<Record<string, string>>;
  readonly body?: Blob;
  readonly type?: string;
  readonly onProgress?: (sent: number) => void;
}

/**
 * Settled when the app is built: "v1" picks `signV1`, and any other value, or none, picks
 * `signV4`.
 */
const sign = import.meta.env.VITE_STORAGE_SIGNATURE === "v1" ? signV1 : signV4;

export class StorageConnection {
  private renewal: Promise<StorageCredentials> | undefined;

  constructor(
    private credentials: StorageCredentials,
    private readonly objectKey: string,
    private readonly renew: () => Promise<StorageCredentials>,
    private readonly signal: AbortSignal,
  ) {}

  call(call: StorageCall): Promise<Answer> {
    return withRetries(() => this.callWithValidKey(call), this.signal);
  }

  private async callWithValidKey(call: StorageCall): Promise<Answer> {
    // Another call may replace the shared credentials while this one is under way, so the ones
    // used here are kept for the comparison in `credentialsAfter`.
    const used = this.credentials;
    try {
      return await this.callOnce(call, used);
    } catch (error) {
      if (!isCredentialError(error)) throw error;
      return this.callOnce(call, await this.credentialsAfter(used));
    }
  }

  /** Several parts may be refused at once: one request for new credentials serves them all. */
  private async credentialsAfter(refused: StorageCredentials): Promise<StorageCredentials> {
    // Suppose parts 1 and 2 are refused with the same credentials. Part 1 begins the renewal; part
    // 2 joins it if it still runs, or finds the new credentials here if it is over.
    if (this.credentials !== refused) return this.credentials;
    // Cleared after a failure too, so that the next refusal asks again instead of getting the old
    // outcome.
    this.renewal ??= this.renew().finally(() => (this.renewal = undefined));
    this.credentials = await this.renewal;
    return this.credentials;
  }

  private async callOnce(call: StorageCall, credentials: StorageCredentials): Promise<Answer> {
    const { method, query = {}, body, type, onProgress } = call;
    const { endpoint, bucket } = credentials;
    const key = this.objectKey;
    const typed: Record<string, string> = type ? { "content-type": type } : {};
    const unsigned = { method, bucket, key, query, headers: typed };
    // Each attempt is signed afresh, with the time at which it is made.
    const headers = await sign(unsigned, credentials, new Date(now()));

    const address = `${bucketAddress(endpoint, bucket)}/${encodePath(key)}`;
    // Without a query, `filter` drops the empty text, and no question mark is left at the end.
    const url = [address, encodeQuery(query)].filter(Boolean).join("?");
    const learnTime = askForTime();
    const answer = await sendRequest({
      method,
      url,
      headers,
      body,
      onProgress,
      signal: this.signal,
    });
    if (answer.status < 300) return answer;

    // The storage refuses requests whose time is far from its own, and tells its time in the refusal.
    learnTime(Date.parse(xmlText(answer.text, "ServerTime") ?? ""));
    throw refusalIn(answer);
  }
}
