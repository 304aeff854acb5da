import { ApiError } from "../../api/ApiError";

/** The steps that messages count, as in "2/4". */
export const STEP_COUNT = 4;

/** A save that failed although some records may have arrived. */
export class Unfinished extends ApiError {
  readonly stepsDone: number;
  /** Whether the server may still create a record, because its answer was lost. */
  readonly isUnclear: boolean;

  constructor(message: string, status: number, { stepsDone = 0, isUnclear = false } = {}) {
    super(message, status);
    this.stepsDone = stepsDone;
    this.isUnclear = isUnclear;
  }
}
