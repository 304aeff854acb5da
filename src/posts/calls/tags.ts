/*
 * Fetches the list of tags with a single request and reads each record into a `PostTag`.
 */
import { itemsIn } from "../../api/itemsIn";
import { request } from "../../api/request";
import { readList } from "../../kernel/RecordReader";
import { type PostTag, readPostTag } from "../PostTag";

export async function getTagList(): Promise<PostTag[]> {
  // No later page is requested, so `size` limits how many tags callers get.
  const body = { page: 1, size: 50, is_show: 1, type_list: [0] };
  return readList(itemsIn(await request("POST", "/api/v1/tag/list", { body })), readPostTag);
}
