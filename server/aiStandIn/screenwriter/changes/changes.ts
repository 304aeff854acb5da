/*
 * Collects the request forms of the neighbouring modules into one ordered table and makes each of
 * them executable. followAll.ts flattens `CHANGES` and calls `follow` on one form after another
 * until a script comes back. The order of the groups, and of the forms within the loose ones,
 * therefore decides who gets an ambiguous request.
 */
import { CHARACTER_FORMS } from "./addCharacter";
import { EPISODE_FORMS } from "./addEpisode";
import { LINE_FORMS } from "./addLine";
import { DEED_FORMS, EVENT_FORMS, MOOD_FORMS, SCENE_FORMS } from "./addScenes";
import type { AppScript } from "./AppScript";
import { GENRE_FORMS } from "./changeGenre";
import { NATURE_FORMS } from "./changeNature";
import { PEOPLE_FORMS } from "./changePeople";
import { PLACE_FORMS } from "./changePlace";
import { RELATION_FORMS } from "./changeRelation";
import { SPEECH_FORMS } from "./changeSpeech";
import { SUMMARY_FORMS } from "./changeSummary";
import { TITLE_FORMS } from "./changeTitle";
import { DESCRIPTION_FORMS } from "./describePerson";
import { type Form, patternFor } from "./Form";
import type { Instruction } from "./Instruction";
import { INVENTED_TITLE_FORMS } from "./inventTitle";
import { REMOVAL_FORMS, REMOVED_EVENT_FORMS } from "./removeParts";
import { REPLACED_END_FORMS, RETOLD_STORY_FORMS } from "./replaceScene";
import { QUOTE_FORMS, THING_FORMS } from "./replaceWords";
import { ANEW_FORMS } from "./rewriteEpisodes";

/** At most one of these forms should fit a request. */
const PRECISE = [
  ...ANEW_FORMS,
  ...CHARACTER_FORMS,
  ...DESCRIPTION_FORMS,
  ...EPISODE_FORMS,
  ...GENRE_FORMS,
  ...INVENTED_TITLE_FORMS,
  ...LINE_FORMS,
  ...NATURE_FORMS,
  ...PEOPLE_FORMS,
  ...PLACE_FORMS,
  ...QUOTE_FORMS,
  ...RELATION_FORMS,
  ...REMOVAL_FORMS,
  ...SCENE_FORMS,
  ...SUMMARY_FORMS,
  ...TITLE_FORMS,
];

/** Tried after the precise forms. */
const LOOSE = [
  ...SPEECH_FORMS,
  ...REPLACED_END_FORMS,
  ...MOOD_FORMS,
  ...RETOLD_STORY_FORMS,
  ...EVENT_FORMS,
  ...REMOVED_EVENT_FORMS,
  ...THING_FORMS,
];

/**
 * `DEED_FORMS` come last, so they see a request only after all the others returned undefined.
 */
export const CHANGES = [PRECISE, LOOSE, DEED_FORMS].map((forms) => forms.map(readForm));

function readForm([sentence, change, ...examples]: Form) {
  // The pattern is built once per form and not for each request.
  const pattern = patternFor(sentence);
  return {
    sentence,
    examples,
    follow(instruction: Instruction): AppScript | undefined {
      const [found, ...words] = pattern.exec(instruction.words) ?? [];
      // A match may be an empty string, hence the comparison with undefined. Optional groups that
      // didn't take part arrive as empty strings, so the changes never get undefined for a group.
      return found === undefined
        ? undefined
        : change(instruction, ...words.map((word = "") => word));
    },
  };
}
