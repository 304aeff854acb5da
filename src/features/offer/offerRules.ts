import { MARKET_GENRES, type ScriptMarketItem } from "../../api/scriptMarket";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { priceIn } from "../../ui/form/priceIn";
import { countCharacters } from "../../ui/format/countCharacters";

export interface OfferForm {
  readonly title: string;
  readonly genre: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly newTag: string;
  /** In yuan. */
  readonly price: string;
}

export type Mistakes = Partial<Record<keyof OfferForm, string>>;

const LONGEST_TITLE = 100;
export const LONGEST_DESCRIPTION = 2000;
export const LONGEST_TAG = 50;

/** The script's setting that stores its last price, in case the offer is withdrawn and made again. */
const LAST_PRICE = "lastPrice";

export function rememberPrice(script: ScriptModel, price: string): ScriptModel {
  if (script.settings?.[LAST_PRICE] === price) return script;
  return script.copyWith({ settings: { ...script.settings, [LAST_PRICE]: price } });
}

export function formFor(script: ScriptModel, offer?: ScriptMarketItem): OfferForm {
  if (offer) {
    const { title, genre, description, tags, price } = offer;
    return { title, genre, description, tags, newTag: "", price: String(price) };
  }
  const { title, genre, description, settings } = script;
  const { tags, [LAST_PRICE]: price } = settings ?? {};
  return {
    title,
    genre: MARKET_GENRES.includes(genre) ? genre : "",
    description,
    tags: Array.isArray(tags) ? tags.filter((tag) => typeof tag === "string") : [],
    newTag: "",
    price: typeof price === "string" ? price : "",
  };
}

export const mistakesIn = ({ title, genre, description, price }: OfferForm): Mistakes => ({
  ...textMistake("title", title, "剧本标题", LONGEST_TITLE),
  ...(!genre && { genre: "请选择剧本题材" }),
  ...textMistake("description", description, "剧本简介", LONGEST_DESCRIPTION),
  ...(Number.isNaN(priceIn(price)) && { price: "请输入正确的价格" }),
});

function textMistake(field: keyof OfferForm, text: string, name: string, longest: number) {
  if (!text.trim()) return { [field]: `请输入${name}` };
  return countCharacters(text) > longest ? { [field]: `${name}不能超过${longest}个字` } : {};
}
