import { Destination } from "../kernel/Destination";

export interface OfferVisit {
  readonly scriptId: string;
}

/** Where a person puts their script on offer in the market. */
export const offerPage = new Destination<OfferVisit>(() => "/script/upload-market");
