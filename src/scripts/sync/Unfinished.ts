import { ApiError } from "../../api/ApiError";

/** Project, episodes, scenes, and the script as a whole. */
export const STEP_COUNT = 4;

/** A save of which some records may have arrived. */
export class Unfinished extends ApiError {
  constructor(
    message: string,
    status: number,
    /** How many of the steps went well. */
    readonly stepsDone = 0,
  ) {
    super(message, status);
  }
}
