import { diffIndices } from "node-diff3";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { describeLosses, lossesBetween } from "../../../scripts/losses";

/** If there are more changes, those in the same place are only counted, as in "第2集：改了 5 处". */
const MOST_CHANGES = 8;
const LONGEST_QUOTE = 40;
const BEFORE_PLACE = 12;

interface Change {
  /** Such as "第2集第3场". */
  readonly place: string;
  readonly text: string;
  /** Whether the script says something here that it didn't say before. */
  readonly isNew: boolean;
}

export const changesBetween = (former: ScriptModel, script: ScriptModel): readonly string[] =>
  summaryOf(allChanges(former, script));

/** What `script` has that `former` lacks: words, pictures and videos. */
export function newIn(script: ScriptModel, former: ScriptModel): readonly string[] {
  const changes = allChanges(former, script).filter(({ isNew }) => isNew);
  const others = describeLosses(lossesBetween(script, former, new Set(["outline", "scene"])));
  return [...summaryOf(changes), ...(others ? [others] : [])];
}

function summaryOf(changes: readonly Change[]): readonly string[] {
  if (changes.length <= MOST_CHANGES) return changes.map(({ text }) => text);
  const places = [...new Set(changes.map(({ place }) => place))];
  return places.map((place) => {
    const [first, ...more] = changes.filter((change) => change.place === place);
    return more.length > 0 ? `${place}：改了 ${more.length + 1} 处` : first!.text;
  });
}

function allChanges(former: ScriptModel, script: ScriptModel): Change[] {
  const renamings = script.characters.flatMap(({ id, name }) => {
    const before = former.characters.find((each) => each.id === id)?.name;
    return before && before !== name ? [{ before, name }] : [];
  });
  /** Puts the new names into a former text, so that a renaming isn't listed again for each text. */
  const renamed = (text: string) =>
    renamings.reduce((rest, { before, name }) => rest.replaceAll(before, name), text);

  const value = (place: string, what: string, before: string, now: string): Change[] =>
    [before, renamed(before)].includes(now)
      ? []
      : [
          {
            place,
            text: `${place}${what}：${before && `${before}→`}${now || "（空）"}`,
            isNew: now !== "",
          },
        ];

  function lines(place: string, before: readonly string[], now: readonly string[]): Change[] {
    const formerly = before.map((line) => (now.includes(line) ? line : renamed(line)));
    return diffIndices(formerly, [...now]).flatMap(
      ({ buffer1Content: gone, buffer2Content: come }) =>
        Array.from({ length: Math.max(gone.length, come.length) }, (_, index) => {
          const [from = "", to = ""] = [gone[index], come[index]];
          const at = from && to ? firstDifference(from, to) : 0;
          const texts = [from, to].map((text) => shortened(text, at));
          const text = from && to ? texts.join("→") : (from ? "删掉了" : "加了") + texts.join("");
          const isNew = to !== "" && !formerly.includes(to);
          return { place, text: `${place}：${text}`, isNew };
        }),
    );
  }

  function parts<Part extends { readonly id: string }>(
    before: readonly Part[],
    now: readonly Part[],
    nameOf: (part: Part) => string,
    compare: (former: Part, part: Part) => Change[],
    place?: string,
  ): Change[] {
    const told = (what: "新增" | "删掉了", part: Part) => {
      const name = nameOf(part);
      return { place: place ?? name, text: what + name, isNew: what === "新增" };
    };
    const gone = new Set(before);
    const changes = now.flatMap((part) => {
      const earlier =
        before.find(({ id }) => id === part.id) ??
        before.find((each) => gone.has(each) && compare(each, part).length === 0);
      if (!earlier) return told("新增", part);
      gone.delete(earlier);
      return compare(earlier, part);
    });
    return [...[...gone].map((part) => told("删掉了", part)), ...changes];
  }

  return [
    ...renamings.map(({ before, name }) => ({
      place: name,
      text: `${before} → ${name}（${countIn(script, name) - countIn(former, name, before)} 处）`,
      isNew: true,
    })),
    ...value("剧本", "标题", titled(former.title), titled(script.title)),
    ...value("剧本", "类型", former.genre, script.genre),
    ...lines("故事概要", sentencesOf(former.description), sentencesOf(script.description)),
    ...parts(
      former.characters,
      script.characters,
      ({ name }) => `角色${name}`,
      (before, { name, role, tags, description }) => [
        ...value(name, "的身份", before.role, role),
        ...value(name, "的标签", before.tags.join("、"), tags.join("、")),
        ...lines(`${name}的介绍`, sentencesOf(before.description), sentencesOf(description)),
      ],
    ),
    ...parts(
      former.episodes,
      script.episodes,
      ({ episodeNumber, title }) => `第${episodeNumber}集${titled(title)}`,
      (before, { episodeNumber, title, description, scenes }) => {
        const episode = `第${episodeNumber}集`;
        return [
          ...value(episode, "标题", titled(before.title), titled(title)),
          ...lines(`${episode}简介`, sentencesOf(before.description), sentencesOf(description)),
          ...parts(
            before.scenes,
            scenes,
            ({ sceneNumber }) => `${episode}第${sceneNumber}场`,
            (earlier, scene) => {
              const place = `${episode}第${scene.sceneNumber}场`;
              return [
                ...value(place, "地点", earlier.location, scene.location),
                ...value(place, "时间", earlier.timeOfDay, scene.timeOfDay),
                ...lines(place, linesOf(earlier), linesOf(scene)),
              ];
            },
            episode,
          ),
        ];
      },
    ),
  ];
}

const titled = (title: string) => title && `《${title}》`;

/** Counts a name in the story's texts. Leaves out the places where it is only a part of the `longer` name. */
const countIn = (script: ScriptModel, name: string, longer = ""): number =>
  JSON.stringify(storyOf(script)).replaceAll(longer, "").split(name).length - 1;

const storyOf = ({ title, description, characters, episodes }: ScriptModel) => [
  title,
  description,
  characters.map(({ name, role, description: about }) => [name, role, about]),
  episodes.map((episode) => [
    episode.title,
    episode.description,
    episode.scenes.map((scene) => [scene.location, linesOf(scene)]),
  ]),
];

const linesOf = ({ description, stageDirection, dialogues }: SceneModel): string[] => [
  ...new Set([...sentencesOf(description), ...sentencesOf(stageDirection)]),
  ...dialogues.map(({ characterName, content, emotion, action }) => {
    const manner = [emotion, action].filter(Boolean).join("，");
    return `${characterName}的一句台词“${content}”${manner && `（${manner}）`}`;
  }),
];

const sentencesOf = (text: string): string[] =>
  text
    .split(/(?<=[。！？!?]”?|\n)(?!”)/)
    .flatMap((sentence) => (sentence.trim() ? `“${sentence.trim()}”` : []));

function firstDifference(one: string, other: string): number {
  let at = 0;
  while (at < one.length && one[at] === other[at]) at++;
  return at;
}

const shortened = (text: string, place: number): string =>
  text.replace(/(?<=“)(.*)(?=”)/s, (quote, _, start: number) => {
    const from = Math.max(0, Math.min(place - start - BEFORE_PLACE, quote.length - LONGEST_QUOTE));
    const part = quote.slice(from, from + LONGEST_QUOTE);
    return `${from > 0 ? "…" : ""}${part}${from + LONGEST_QUOTE < quote.length ? "…" : ""}`;
  });
