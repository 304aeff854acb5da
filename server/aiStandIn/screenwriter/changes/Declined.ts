import { Refusal } from "../../../Refusal";

/** What can't be done, with examples of what can: the first that works for the script is told. */
export class Declined extends Refusal {
  readonly examples: readonly string[];

  constructor(problem: string, ...examples: readonly string[]) {
    super(422, problem);
    this.examples = examples;
  }
}
