import { session } from "../api/Session";
import type { CharacterModel } from "../api/scripts/CharacterModel";
import type { ScriptModel } from "../api/scripts/ScriptModel";
import { bestEffort } from "../kernel/bestEffort";
import { GStorage } from "../storage/GStorage";
import { ownedKey } from "../storage/owned";
import { followName } from "./followName";

const keyOf = (scriptId: string) => ownedKey(`names_${scriptId}`, session.currentUser?.id);

/**
 * What characters were called before their person began to type another name. The rest of the script
 * follows when they have ended, which may be by a reload.
 */
export const formerNames = {
  note({ id }: ScriptModel, character: CharacterModel): void {
    const names = GStorage.projects.get<Record<string, string>>(keyOf(id), {});
    if (character.id in names) return;
    bestEffort(GStorage.projects.put(keyOf(id), { ...names, [character.id]: character.name }));
  },

  /** Gives the script as it calls everybody by their new names. */
  follow(script: ScriptModel): ScriptModel {
    const key = keyOf(script.id);
    const names = GStorage.projects.get<Record<string, string>>(key, {});
    if (Object.keys(names).length === 0) return script;
    bestEffort(GStorage.projects.delete(key));
    return Object.entries(names).reduce((whole, [id, former]) => {
      const character = whole.characters.find((each) => each.id === id);
      return character ? followName(whole, character, former) : whole;
    }, script);
  },
};
