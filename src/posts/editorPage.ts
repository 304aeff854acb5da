import { Destination } from "../kernel/Destination";

/** What the editor of a post begins with. */
export interface EditorVisit {
  /** Generated works, which the editor must not change. */
  readonly fromAssets: boolean;
  readonly originalContent: Readonly<Record<string, unknown>>;
}

export const editorPage = new Destination<EditorVisit>(() => "/create_post");
