import { itemsIn } from "../../api/itemsIn";
import { request } from "../../api/request";
import type { Page } from "../../kernel/PagedList";
import { readList, RecordReader } from "../../kernel/RecordReader";
import { askForMarks } from "../marks/askForMarks";
import { type Post, readPost } from "../Post";

type TemplateContentType = "IMAGE_SET" | "VIDEO";

const PAGE_SIZE = 10;
const ALL_TYPES: readonly TemplateContentType[] = ["IMAGE_SET", "VIDEO"];

/** Posts after which others can make the same. */
export async function getPostsTemplateList(
  page: number,
  contentTypes = ALL_TYPES,
): Promise<Page<Post>> {
  const body = { content_type_list: contentTypes, page, size: PAGE_SIZE };
  const learnMarks = askForMarks();
  const reply = await request("POST", "/api/v1/newPost/template/list", { body });
  // Some replies have the templates in groups.
  const all = itemsIn(reply).flat();
  const total = new RecordReader(reply).integer("total_count");
  const hasMore = total > 0 ? page * PAGE_SIZE < total : all.length >= PAGE_SIZE;
  const items = readList(all, readTemplate);
  learnMarks(items);
  return { items, hasMore: hasMore && all.length > 0 };
}

/** Templates may name their author themselves, and are made by AI unless they say otherwise. */
function readTemplate({ source }: RecordReader): Post {
  const { author, avatar, isAi = 0 } = source;
  const user_info = { name: author, avatar };
  return readPost(new RecordReader({ is_ai: isAi, user_info, ...source }));
}
