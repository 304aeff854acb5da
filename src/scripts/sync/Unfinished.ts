import { ApiError } from "../../api/ApiError";

/** The steps that messages count, as in "2/4". */
export const STEP_COUNT = 4;

/** A save that failed although some records may have arrived. */
export class Unfinished extends ApiError {
  constructor(
    message: string,
    status: number,
    readonly stepsDone = 0,
  ) {
    super(message, status);
  }
}
