import { Refusal } from "../../../Refusal";

/**
 * Refuses a request, with examples of other requests. The user sees the first example that works for the
 * script.
 */
export class Declined extends Refusal {
  readonly examples: readonly string[];

  constructor(problem: string, ...examples: readonly string[]) {
    super(422, problem);
    this.examples = examples;
  }
}
