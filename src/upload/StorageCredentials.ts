/*
 * Asks the server for temporary storage credentials, along with the key and the address of the
 * file to be stored. The reply's data is read into one record, which reaches the caller only if
 * the reply's own code says success and no field is empty. Otherwise an `ApiError` with the
 * reply's message is thrown.
 */
import { ApiError } from "../api/ApiError";
import { requestReply } from "../api/request";
import { emptyAnswer } from "../api/tasks";
import { unquoted } from "../api/unquoted";
import { RecordReader } from "../kernel/RecordReader";

/** Valid for an hour at most, and only in the person's own folder. */
export interface StorageCredentials {
  readonly accessKeyId: string;
  readonly accessKeySecret: string;
  readonly securityToken: string;
  readonly bucket: string;
  readonly region: string;
  readonly endpoint: string;
  readonly objectKey: string;
  readonly fileUrl: string;
}

const PATH = "/api/v1/oss/sts";
const SUCCESS = 200;

export async function fetchStorageCredentials(
  fileName: string,
  isReference: boolean | undefined,
  signal?: AbortSignal,
): Promise<StorageCredentials> {
  const body = { file_name: fileName, is_reference: isReference };
  const reply = new RecordReader(await requestReply("POST", PATH, { body, signal }));
  const credentials = readCredentials(reply.inner("data"));
  // One empty field is enough to refuse a reply with code 200, such as a `file_url` that holds
  // nothing but backticks.
  if (reply.integer("code") === SUCCESS && Object.values(credentials).every(Boolean))
    return credentials;
  const { message } = emptyAnswer(reply.source, "请求失败");
  throw new ApiError(message, SUCCESS, reply.source);
}

/**
 * Asks for most fields under both spellings, with underscores and in camel case. Markdown code
 * signs are removed from the file's address only.
 */
function readCredentials(data: RecordReader): StorageCredentials {
  return {
    accessKeyId: data.text("access_key_id", "accessKeyId"),
    accessKeySecret: data.text("access_key_secret", "accessKeySecret"),
    securityToken: data.text("security_token", "securityToken"),
    bucket: data.text("bucket"),
    region: data.text("region"),
    endpoint: data.text("endpoint"),
    objectKey: data.text("object_key", "objectKey"),
    fileUrl: unquoted(data.text("file_url", "fileUrl")),
  };
}
