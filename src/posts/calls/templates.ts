import { itemsIn } from "../../api/itemsIn";
import { request } from "../../api/request";
import { type Page, pageOfTotal } from "../../kernel/PagedList";
import { readList, RecordReader } from "../../kernel/RecordReader";
import { askForMarks } from "../marks/askForMarks";
import { type Post, readPost } from "../Post";

type TemplateContentType = "IMAGE_SET" | "VIDEO";

const PAGE_SIZE = 10;
const ALL_TYPES: readonly TemplateContentType[] = ["IMAGE_SET", "VIDEO"];

interface TemplatePage extends Page<Post> {
  /** The same templates by group, if the reply has groups. */
  readonly groups: readonly (readonly Post[])[];
}

/** Loads templates: posts that others can use to make a similar work. */
export async function getPostsTemplateList(
  page: number,
  contentTypes = ALL_TYPES,
): Promise<TemplatePage> {
  const body = { content_type_list: contentTypes, page, size: PAGE_SIZE };
  const learnMarks = askForMarks();
  const reply = await request("POST", "/api/v1/newPost/template/list", { body });
  const entries = itemsIn(reply);
  const all = entries.flat();
  const total = new RecordReader(reply).optionalInteger("total_count");
  const { hasMore } = pageOfTotal(all, { page, size: PAGE_SIZE, total });
  const items = readList(all, readTemplate);
  learnMarks(items);
  const groups = Array.isArray(entries[0])
    ? entries.map((group) => readList(group, readTemplate))
    : [];
  return { items, groups, hasMore: hasMore && all.length > 0 };
}

/** Adds what may stand beside `user_info`, and the mark that the template was made by AI. */
function readTemplate(record: RecordReader): Post {
  const post = readPost(new RecordReader({ is_ai: record.value("isAi") ?? 0, ...record.source }));
  const name = post.author.name || record.text("author");
  const avatarUrl = post.author.avatarUrl || record.text("avatar");
  return { ...post, author: { ...post.author, name, avatarUrl } };
}
