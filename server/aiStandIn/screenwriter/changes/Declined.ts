import { Refusal } from "../../../Refusal";

/** The user sees at most one of the examples. */
export class Declined extends Refusal {
  readonly examples: readonly string[];

  constructor(problem: string, ...examples: readonly string[]) {
    super(422, problem);
    this.examples = examples;
  }
}
