import { ApiError } from "../../api/ApiError";

/** The number of steps that people are told of: project, episodes, scenes, and the script as a whole. */
export const STEP_COUNT = 4;

/** A save that failed although some records may have arrived. */
export class Unfinished extends ApiError {
  constructor(
    message: string,
    status: number,
    /** How many steps were completed. */
    readonly stepsDone = 0,
  ) {
    super(message, status);
  }
}
