import { changeBetween, placeIn, type TextChange } from "./textChange";

export interface TextState {
  /** Whether a keyboard is composing a word, such as a Chinese one from its letters. */
  readonly isComposing: boolean;
  /** The field's text without the changes by an unfinished word. */
  readonly former: string;
  /** The user's last change, such as an unfinished word. */
  readonly word: TextChange;
  /** The field's text at the last "written" or "shown" event. */
  readonly told: string;
  /** The text that the app has. */
  readonly known: string;
  /** Whether the app has set another text, which the field shows once the keyboard has finished composing. */
  readonly isWaiting: boolean;
}

export type TextEvent =
  | { readonly type: "word begun" }
  | { readonly type: "word done" }
  | { readonly type: "written"; readonly text: string; readonly caret?: number | undefined }
  /** The app has set a text that the field should show. */
  | { readonly type: "wanted"; readonly text: string }
  /** The field now shows the app's text. */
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
      // An empty text shows at once, without waiting for the unfinished word.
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

function withWord({ known, told, word: { at, come } }: TextState, letters: string): string {
  const place = placeIn(known, told, at);
  const end = known.startsWith(come, place) ? place + come.length : place;
  return known.slice(0, place) + letters + known.slice(end);
}
