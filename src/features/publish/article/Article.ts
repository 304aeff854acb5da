import type { Decision } from "../../../kernel/Decision";
import { readList, RecordReader } from "../../../kernel/RecordReader";
import type { PublishRequest } from "../../../posts/publish/PublishRequest";
import type { Trace } from "../../../posts/publish/withdrawPost";
import type { DraftContent } from "../../../saved/postDrafts";
import { DEFAULT_CITY } from "../components/PlaceAndDeclaration";
import { type Insert, isOnPhone, partsOf, picturesIn, writeArticle } from "./articleRules";

export interface Article {
  readonly title: string;
  readonly parts: readonly Insert[];
  readonly city: NonNullable<PublishRequest["city"]>;
  /** While this is undefined, `isAiIn` decides by the pictures. */
  readonly declared?: PublishRequest["isAi"] | undefined;
  /** The addresses of all pictures that were added from the author's AI works, even if removed since. */
  readonly generated: readonly string[];
  readonly sent?: Sent | undefined;
}

/** An attempt to publish the article, after which the post may exist. */
export interface Sent {
  readonly once: Decision;
  readonly coverUrl: string;
  readonly trace?: Trace | undefined;
  /** Whether the attempt comes from an earlier visit to the page. */
  readonly isFormer?: boolean | undefined;
  /** Whether this visit has repeated an earlier visit's attempt. */
  readonly isRetried?: boolean | undefined;
  /** Whether the article was edited after this attempt. */
  readonly isOutdated?: boolean;
}

export const EMPTY: Article = { title: "", parts: [], city: DEFAULT_CITY, generated: [] };

const EDITOR_TYPE = "long_article";

export function isAiIn({ declared, generated, parts }: Article): PublishRequest["isAi"] {
  return declared ?? (picturesIn(parts).some((url) => generated.includes(url)) ? 0 : 1);
}

export function draftOf(article: Article): DraftContent {
  const { title, parts, city, generated, sent } = article;
  const pictures = [...new Set(picturesIn(parts))];
  return {
    title: title.trim(),
    content: writeArticle(parts),
    media_items: pictures.map(itemOf),
    adcode: city.adcode,
    city_name: city.name,
    publish_to_circle: true,
    publish_to_home: false,
    is_similar_post: false,
    from_assets: false,
    original_content: { editor_type: EDITOR_TYPE, quill_delta: parts, generated, sent },
    cover_url: pictures.find((picture) => !isOnPhone(picture)),
    is_ai: isAiIn(article),
  };
}

function itemOf(picture: string) {
  const file = { type: "image", file_path: picture, is_network_url: !isOnPhone(picture) };
  return isOnPhone(picture) ? { ...file, local_file_path: picture } : file;
}

export function articleIn(content: DraftContent): Article {
  const draft = new RecordReader(content);
  const original = draft.inner("original_content");
  const kept = readList(original.value("quill_delta"), readPart);
  const article = {
    title: draft.text("title"),
    parts: kept.length > 0 ? kept : partsOf(draft.text("content")),
    city: {
      adcode: draft.filledText("adcode") ?? DEFAULT_CITY.adcode,
      name: draft.filledText("city_name") ?? DEFAULT_CITY.name,
    },
    generated: original.texts("generated"),
    sent: original.value("sent") as Article["sent"],
  };
  const isAi = draft.optionalInteger("is_ai") === 0 ? 0 : 1;
  return isAi === isAiIn(article) ? article : { ...article, declared: isAi };
}

function readPart(part: RecordReader): Insert {
  const image = part.inner("insert").filledText("image");
  return { insert: image ? { image } : part.text("insert") };
}
