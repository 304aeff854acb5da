/*
 * Wraps the shared face lists' loading in observable state, turning a rejection into a text.
 */
import { makeAutoObservable } from "mobx";
import { messageOf } from "../../../api/ApiError";
import { loadFaces } from "./faces";

/** Says how the loading of the person's faces goes. */
export class FaceLoader {
  isLoading = false;
  problem = "";

  constructor() {
    makeAutoObservable(this);
  }

  /**
   * Doesn't reject when loading fails, so callers may ignore the promise and read the problem
   * instead.
   */
  async load(): Promise<void> {
    this.isLoading = true;
    this.problem = "";
    await loadFaces().then(
      () => this.end(),
      (error: unknown) => this.end(messageOf(error)),
    );
  }

  private end(problem = ""): void {
    this.isLoading = false;
    this.problem = problem;
  }
}
