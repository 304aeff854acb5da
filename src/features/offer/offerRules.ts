/*
 * Fills the text fields of an offer form from a script or from an existing offer, and checks them.
 * Without an offer, `formFor` takes the price that `rememberPrice` stored in the script's
 * settings, so both must use the same key. `mistakesIn` then reads the finished form and gives a
 * message for each field that fails.
 */
import { MARKET_GENRES, type ScriptMarketItem } from "../../api/scriptMarket";
import type { ScriptModel } from "../../api/scripts/ScriptModel";
import { priceIn } from "../../ui/form/priceIn";
import { textMistake } from "../../ui/form/textMistake";

export interface OfferForm {
  readonly title: string;
  readonly genre: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly newTag: string;
  /** In yuan. */
  readonly price: string;
}

export type Mistakes = Partial<Record<keyof OfferForm, string | undefined>>;

const LONGEST_TITLE = 100;
export const LONGEST_DESCRIPTION = 2000;
export const LONGEST_TAG = 50;

/** The script's setting that stores its last price, in case the offer is withdrawn and made again. */
const LAST_PRICE = "lastPrice";

/**
 * Returns the very same script when the price is already stored, so a caller can compare
 * references to see whether anything changed. Otherwise the other settings are carried over into a
 * copy.
 */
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
  // Settings are not trusted to have the right types: tags of ["a", 3] become ["a"], and a price
  // that is not a string becomes "".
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

/**
 * The result has all four keys even for a good form, so look at the values, not at the number of
 * keys. A genre that `formFor` blanked is reported here.
 */
export const mistakesIn = ({ title, genre, description, price }: OfferForm): Mistakes => ({
  title: textMistake("剧本标题", title, LONGEST_TITLE),
  genre: genre ? undefined : "请选择剧本题材",
  description: textMistake("剧本简介", description, LONGEST_DESCRIPTION),
  price: Number.isNaN(priceIn(price)) ? "请输入正确的价格" : undefined,
});
