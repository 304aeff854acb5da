import type { Decision } from "../../../kernel/Decision";
import { readList, RecordReader } from "../../../kernel/RecordReader";
import type { PublishRequest } from "../../../posts/publish/PublishRequest";
import type { Trace } from "../../../posts/publish/withdrawPost";
import type { DraftContent } from "../../../saved/postDrafts";
import { HOUSE_CITY } from "../components/PlaceAndDeclaration";
import { type Insert, isOnPhone, partsOf, picturesIn, writeArticle } from "./articleRules";

/** A long article as far as it is written. Plain data, for drafts and reloads. */
export interface Article {
  readonly title: string;
  readonly parts: readonly Insert[];
  readonly city: NonNullable<PublishRequest["city"]>;
  /** What its author says. Otherwise the pictures tell. */
  readonly declared?: PublishRequest["isAi"] | undefined;
  /** Addresses of pictures that an AI made, whether they are still there or not. */
  readonly generated: readonly string[];
  readonly sent?: Sent | undefined;
}

/** A try to publish the article whose answer is missing: the post may be there. */
export interface Sent {
  readonly once: Decision;
  readonly coverUrl: string;
  readonly trace?: Trace | undefined;
  /** From an earlier visit: its author may have seen what became of it. */
  readonly isFormer?: boolean | undefined;
  /** A former one, tried again in this visit: nobody knows which try has published it. */
  readonly isRetried?: boolean | undefined;
  /** Another try with the same text is the same post; with a new one it takes the former's place. */
  readonly isOutdated?: boolean;
}

export const EMPTY: Article = { title: "", parts: [], city: HOUSE_CITY, generated: [] };

/** Tells these drafts from those of other posts. */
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
      adcode: draft.filledText("adcode") ?? HOUSE_CITY.adcode,
      name: draft.filledText("city_name") ?? HOUSE_CITY.name,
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
