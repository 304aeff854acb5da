import { Destination } from "../kernel/Destination";
import type { KeptRequestKey } from "../kernel/RequestKey";

/** What a person says about the script that they put on offer. */
export interface OfferForm {
  readonly title: string;
  /** Empty until one is chosen. */
  readonly genre: string;
  readonly description: string;
  readonly tags: readonly string[];
  /** In yuan, as typed. Empty means free. */
  readonly price: string;
}

export interface OfferVisit {
  readonly scriptId: string;
  /** How far the form was filled in when the app was loaded anew. */
  readonly kept?: {
    readonly form: OfferForm;
    readonly opened: OfferForm;
    readonly key: KeptRequestKey;
  };
}

/** Where a person puts their script on offer in the market. */
export const offerPage = new Destination<OfferVisit>(() => "/script/upload-market");
