import { changeBetween, placeIn, type TextChange } from "./textChange";

/** What a field and the rest of the app know of each other's text. */
export interface TextState {
  /** Whether a keyboard is putting a word together. */
  readonly isComposing: boolean;
  /** As the field stood before that word. */
  readonly former: string;
  /** That word as the app last heard of it, and the whole field then. */
  readonly word: TextChange;
  readonly told: string;
  /** The text that the app has. */
  readonly known: string;
  /** It came from elsewhere, and shows once the word is done. */
  readonly isWaiting: boolean;
}

export type TextEvent =
  | { readonly type: "word begun" }
  | { readonly type: "word done" }
  /** By the person, who goes on at the caret. */
  | { readonly type: "written"; readonly text: string; readonly caret?: number | undefined }
  /** By the app, which has another text than the field. */
  | { readonly type: "wanted"; readonly text: string }
  /** The field has taken the app's text, as far as it can hold it. */
  | { readonly type: "shown"; readonly text: string };

export const EMPTY: TextState = {
  isComposing: false,
  former: "",
  word: { at: 0, gone: "", come: "" },
  told: "",
  known: "",
  isWaiting: false,
};

export function nextState(state: TextState, event: TextEvent): TextState {
  switch (event.type) {
    case "word begun":
      return { ...state, isComposing: true };
    case "word done":
      return { ...state, isComposing: false };
    case "written":
      return written(state, event.text, event.caret);
    case "wanted":
      // An empty text means that the former one was sent or given up, and the unfinished word with it.
      return { ...state, known: event.text, isWaiting: state.isComposing && event.text !== "" };
    case "shown":
      return { ...state, former: event.text, told: event.text, isWaiting: false };
  }
}

function written(state: TextState, text: string, caret: number | undefined): TextState {
  const former = state.isComposing ? state.former : text;
  if (text === state.told) return { ...state, former };
  const word = changeBetween(state.former, text, caret);
  const known = state.isWaiting ? withWord(state, word.come) : text;
  return { ...state, former, word, told: text, known };
}

/** Puts the word as it is now in the place of the letters that came with the app's text. */
function withWord({ known, told, word: { at, come } }: TextState, letters: string): string {
  const place = placeIn(known, told, at);
  const end = known.startsWith(come, place) ? place + come.length : place;
  return known.slice(0, place) + letters + known.slice(end);
}
