/** What an order says of somebody, one clause after the other. */
export interface Told {
  /** "给林夏加一个", "把林夏写得" */
  readonly before: string;
  readonly clauses: string[];
}
