/*
 * Checks which edits `ScriptEditor` takes back and which it leaves. Edits made through `editor`
 * are the person's own, while `work.change` stands for changes by somebody else, such as another
 * device or the assistant. Most tests mix the two, then cancel or discard, and expect the person's
 * part to vanish without harming the rest. `followSaves` is used where a save has to make edits
 * final; its returned function settles what is left, so it is called before the work ends.
 */
import { when } from "mobx";
import { beforeEach, expect, it, vi } from "vitest";
import { CharacterModel } from "../../../api/scripts/CharacterModel";
import { ChatMessageModel } from "../../../api/scripts/ChatMessageModel";
import { DialogueModel } from "../../../api/scripts/DialogueModel";
import { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { getFullProject } from "../../../api/scripts/projects";
import { saveScript } from "../../../api/scripts/saveScript";
import { SceneModel } from "../../../api/scripts/SceneModel";
import { ShotModel } from "../../../api/scripts/ShotModel";
import { useTestServer } from "../../../api/testServer";
import { rememberName, renameCharacter, withCurrentNames } from "../../../scripts/castNames";
import { changePart } from "../../../scripts/changePart";
import { openScript } from "../../../scripts/openScript";
import { ScriptEditor } from "./ScriptEditor";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn());

it("discards only what was typed and added since the last save", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const end = editor.followSaves();
  const type = (text: string) => editor.change(work.script, "description", text);
  editor.begin();
  editor.addEpisode();
  type("雾夜。");
  // A sync sends the changes but doesn't make them final, so they still count as unsaved.
  await work.sync();
  expect(editor.isUnsaved).toBe(true);
  type("雨夜。");
  // What matters is the moment when `save` is called, not when it completes. "雨夜。" and the first
  // episode are final from here; "雪夜。" and the second episode come later and can be discarded,
  // although the save is still running.
  const saving = work.save();
  type("雪夜。");
  editor.addEpisode();
  editor.change(work.script.episodes[1]!, "title", "回信");
  await saving;

  const { description } = work.script;
  // Somebody else appends to the typed text, giving "雪夜。灯灭了。". Discarding has to swap the typed
  // sentence for the saved one and leave the appended one.
  work.change((script) => script.copyWith({ description: `${description}灯灭了。` }));
  editor.discard();
  expect(work.script).toMatchObject({
    description: "雨夜。灯灭了。",
    episodes: [{ title: "第1集" }],
  });
  const there = async () => (await getFullProject(work.script.id)).script.description;
  // `discard` doesn't wait for its sync, so the server is polled until it has the text.
  await vi.waitFor(async () => expect(await there()).toBe("雨夜。灯灭了。"), 4000);
  end();
  work.end();
});

it("knows whether cancelling would lose typed words", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const name = (title: string) => editor.change(work.script, "title", title);
  const { title } = work.script;
  editor.begin();
  editor.addEpisode();
  // An added episode isn't typed text; `cancel` would keep it.
  expect(editor.hasTyped).toBe(false);
  name("旧信");
  expect(editor.hasTyped).toBe(true);
  // Typing the original title again leaves nothing to lose, although the field was touched.
  name(title);
  expect(editor.hasTyped).toBe(false);
  work.end();
});

it("keeps words from another device that arrive during typing and a save", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const end = editor.followSaves();
  // Appends to the current text, so a typed value can also contain words that arrived from
  // elsewhere.
  const write = (text: string) =>
    editor.change(work.script, "description", work.script.description + text);
  work.change((script) => script.copyWith({ description: "雨夜。" }));
  await work.save();
  const known = await getFullProject(work.script.id);
  const theirs = known.script.copyWith({ description: "雨夜。灯灭了。" });
  // Goes past `work` straight to the server, as a save from another device would, based on the
  // version both have in common.
  await saveScript(theirs, known, crypto.randomUUID());

  write("有人。");
  const saving = work.save();
  // The save merges the other device's sentence in between the known text and the typed one.
  // Typing continues on the merged text before the save is over.
  await when(() => work.script.description === "雨夜。灯灭了。有人。");
  write("她笑了。");
  await saving;
  editor.cancel();
  // "有人。" was typed before the save and is final, "灯灭了。" is from the other device, so cancelling
  // removes just "她笑了。".
  expect(work.script.description).toBe("雨夜。灯灭了。有人。");
  end();
  work.end();
});

// Columns: text before typing, typed text, text at the time of cancelling, text afterwards. The
// first two rows undo the typed words and keep the new name. In the third the text is exactly what
// was typed, so the former text returns as it was, old name included. In the fourth somebody has
// rewritten the typed words, and theirs stay. In the fifth the text was emptied and refilled by
// somebody else: the former sentence returns, with the new name, above theirs.
it.each([
  ["林夏推开门。", "林夏推开门，笑了。", "周慕云推开门，笑了。", "周慕云推开门。"],
  ["林夏哭了。", "雨夜。林夏哭了。", "雨夜。周慕云哭了。", "周慕云哭了。"],
  ["林夏笑了。", "林夏哭了。", "林夏哭了。", "林夏笑了。"],
  ["林夏笑了。", "林夏哭了。", "林夏哭喊着。", "林夏哭喊着。"],
  ["林夏笑了。", "", "天亮了。", "周慕云笑了。\n天亮了。"],
])("cancels %j become %j while another device makes it %j", async (former, typed, now, left) => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const lin = new CharacterModel({ id: "lin", name: "林夏" });
  const write = (description: string) => work.change((script) => script.copyWith({ description }));
  work.change((script) => script.copyWith({ characters: [lin], description: former }));
  editor.change(work.script, "description", typed);
  // The old name is remembered before the renaming, so that texts which still contain it can be
  // matched to the character.
  work.change((script) => renameCharacter(rememberName(script, lin), lin.id, "周慕云"));
  write(now);
  editor.cancel();
  expect(work.script.description).toBe(left);
  work.end();
});

const said = (content: string) =>
  new ChatMessageModel({ id: content, content, timestamp: new Date(), messageType: "assistant" });

// In the first row the title was emptied and the assistant filled it, so cancelling leaves "灯塔".
// In the second the answer still contains the typed "雨夜里。", which goes back to "雨夜。" while the
// assistant's "灯灭了。" stays.
it.each([
  ["title", "旧信", "", "灯塔", "灯塔"],
  ["description", "雨夜。", "雨夜里。", "灯灭了。雨夜里。", "灯灭了。雨夜。"],
] as const)(
  "keeps what the assistant has made of a typed %s, until that is undone",
  async (field, former, typed, answer, left) => {
    const work = await openScript();
    const editor = new ScriptEditor(work);
    work.change((script) => script.copyWith({ [field]: former }));
    editor.change(work.script, field, typed);
    // Taken after typing, so the version to which an undo returns contains the typed words at
    // first.
    const basis = work.takeBasis();
    await work.takeAnswer(basis, (script) => script.copyWith({ [field]: answer }));
    work.say(said("改好了"));
    work.noteChange(basis, "改");
    editor.cancel();
    expect(work.script[field]).toBe(left);
    // Cancelling also cleans the stored versions; otherwise undoing or repeating the assistant's
    // change would bring the typed words back.
    expect(work.withoutLastChange().again[field]).toBe(left);
    work.takeBack(said("已撤销"), true);
    expect(work.script[field]).toBe(former);
    work.end();
  },
);

it("discards nothing that was saved, even if the save reached only the phone", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  const end = editor.followSaves();
  editor.addEpisode();
  editor.change(work.script, "title", "旧信");
  // Makes the script request fail, so `save` reports false. The edits were settled by the call
  // itself, and `discard` finds nothing to take back.
  await server.fail({ path: `/api/v1/projects/${work.script.id}/script`, status: 503 });
  expect(await work.save()).toBe(false);

  editor.discard();
  expect(work.script).toMatchObject({ title: "旧信", episodes: [{}] });
  end();
  work.end();
});

it("renames the speaker of a character's lines with each keystroke, and no other speaker", async () => {
  const work = await openScript();
  const cast = ["林夏", "周屿"].map((name) => new CharacterModel({ id: name, name }));
  // "旁白" belongs to no character, so its line must keep its speaker throughout.
  const lines = ["林夏", "周屿", "旁白"].map(
    (characterName) => new DialogueModel({ id: `line of ${characterName}`, characterName }),
  );
  const scene = new SceneModel({ id: "scene", dialogues: lines });
  const episode = new EpisodeModel({ id: "episode", scenes: [scene] });
  work.change((script) => script.copyWith({ characters: cast, episodes: [episode] }));
  const speakers = () =>
    work.script.episodes[0]!.scenes[0]!.dialogues.map(({ characterName }) => characterName);

  const editor = new ScriptEditor(work);
  // On the way, the name is empty once and equals the other character's once. Lines matched by
  // name alone would be lost or mixed up there; the expected result has one renamed line and two
  // untouched ones.
  for (const name of ["林", "", "周屿", "苏晴"])
    editor.change(work.script.characters[0]!, "name", name);
  expect(speakers()).toEqual(["苏晴", "周屿", "旁白"]);
  expect(withCurrentNames("林夏推开门。", work.script)).toBe("苏晴推开门。");
  editor.cancel();
  expect(speakers()).toEqual(["林夏", "周屿", "旁白"]);
  work.end();
});

it("gives a new character none of the lines that somebody else has under a typed name", async () => {
  const work = await openScript();
  const lines = ["路", "路人"].map((name) => new DialogueModel({ id: name, characterName: name }));
  const scene = new SceneModel({ id: "scene", dialogues: lines });
  const episode = new EpisodeModel({ id: "episode", scenes: [scene] });
  work.change((script) => script.copyWith({ episodes: [episode] }));
  const editor = new ScriptEditor(work);
  editor.addCharacter();
  // Each typed name but "路人甲" already has a line that isn't this character's. Typing on from "路"
  // to "路人" must not take that line along.
  for (const name of ["路", "路人", "路人甲", "路人"])
    editor.change(work.script.characters[0]!, "name", name);
  editor.discard();
  const { episodes, characters } = work.script;
  // The character goes too, since a name alone doesn't count as content.
  expect(characters).toEqual([]);
  expect(episodes[0]!.scenes[0]!.dialogues).toEqual(lines);
  work.end();
});

it("keeps an added part that somebody else has extended", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  // Three episodes with three fates: the first gets a scene from somebody else, the second gets
  // shots in a scene added here, and the third stays blank and is the one removed.
  for (let count = 0; count < 3; count++) editor.addEpisode();
  const [first, second] = work.script.episodes as [EpisodeModel, EpisodeModel];
  const scenes = [new SceneModel({ id: "theirs", description: "雨夜。" })];
  work.change((script) => changePart(script, first.id, { scenes }));
  editor.addScene(second);
  const filmed = work.script.episodes[1]!.scenes[0]!;
  const shots = [new ShotModel({ shotNumber: 1 })];
  work.change((script) => changePart(script, filmed.id, { shots }));
  editor.discard();
  expect(work.script.episodes).toMatchObject([
    { scenes: [{ id: "theirs" }] },
    { scenes: [{ shots }] },
  ]);
  work.end();
});

it("numbers episodes and scenes without gaps after discarding some", async () => {
  const work = await openScript();
  const editor = new ScriptEditor(work);
  editor.addEpisode();
  // Makes the first episode final, so the later `discard` can't remove it.
  editor.finish();
  const [kept] = work.script.episodes as [EpisodeModel];
  editor.addEpisode();
  editor.addEpisode();
  const added = work.script.episodes[2]!;
  const scenes = [new SceneModel({ id: "written", sceneNumber: 1, description: "雨夜。" })];
  const finalVideoUrl = "/film.mp4";
  // Content from elsewhere in the last added episode: it survives, and moves from number 3 to 2
  // when the blank one before it is removed.
  work.change((script) => changePart(script, added.id, { scenes, finalVideoUrl }));
  for (let count = 0; count < 2; count++) editor.addScene(kept);
  // The second of two added scenes gets a shot. The blank first one is dropped, so this one
  // becomes number 1.
  const filmed = work.script.episodes[0]!.scenes[1]!;
  const shots = [new ShotModel({ shotNumber: 1, generatedVideoUrl: "/clip.mp4" })];
  work.change((script) => changePart(script, filmed.id, { shots }));
  editor.discard();

  editor.addEpisode();
  editor.addScene(work.script.episodes[0]!);
  editor.finish();
  await work.save();
  // The numbers must agree in the local script and in what the server returns after the save.
  for (const { episodes } of [work.script, (await getFullProject(work.script.id)).script])
    expect(episodes).toMatchObject([
      {
        episodeNumber: 1,
        scenes: [
          { id: filmed.id, sceneNumber: 1, shots: [{ generatedVideoUrl: "/clip.mp4" }] },
          { sceneNumber: 2, shots: [] },
        ],
      },
      {
        id: added.id,
        episodeNumber: 2,
        title: "第2集",
        scenes: [{ id: "written" }],
        finalVideoUrl,
      },
      { episodeNumber: 3, title: "第3集" },
    ]);
  work.end();
});
