/*
 * Builds a feed of templates that gets its pages from the template call, narrowed to the given
 * content types if any.
 */
import { getPostsTemplateList } from "../../posts/calls/templates";
import { FeedList } from "../../posts/grid/FeedList";

type ContentTypes = Parameters<typeof getPostsTemplateList>[1];

export function templateFeed(contentTypes?: ContentTypes): FeedList {
  const source = {
    isFree: true,
    fetch: (page: number) => getPostsTemplateList(page, contentTypes),
  };
  return new FeedList(() => source);
}
