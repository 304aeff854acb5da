/*
 * Collects the groups exported by the files of this folder and shows them on one page, below
 * controls for text size, theme and jumping to a group. Groups are gathered once, when the module
 * loads, and their order drives both the jump buttons and the sections. Tapping an action runs it
 * through runAndTell, which reports its result; specimens are rendered in place as components.
 */
import { useRef, useState } from "react";
import { readSetting, writeSetting } from "../../storage/settings";
import { ChoiceChips } from "../../ui/form/ChoiceChips";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import type { GalleryGroup } from "./GalleryGroup";
import styles from "./GalleryPage.module.css";

/**
 * Eager loading makes the modules available at once, without promises. This page is left out
 * because its own export is a component, not a group.
 */
const files = import.meta.glob<Record<string, GalleryGroup>>(["./*.tsx", "!./GalleryPage.tsx"], {
  eager: true,
});
/**
 * Every export of a matched file is taken as a group, so those files must keep helpers and sample
 * components unexported. Titles serve as React keys and must differ.
 */
const groups = Object.values(files).flatMap((file) => Object.values(file));

const TEXT_SCALES = [0.9, 1, 1.5].map((value) => ({ value, label: `字 ${value}` }));

/**
 * The stored value is the position in this list: 0, 1 or 2. Reordering the labels would change
 * what an already saved number selects.
 */
const THEMES = ["浅色", "深色", "跟随系统"].map((label, value) => ({ value, label }));

export function GalleryPage() {
  // Jump buttons find their section by index among this element's children, so it must hold
  // exactly one child per group, in the order of groups.
  const list = useRef<HTMLDivElement>(null);
  const [textScale, setTextScale] = useSetting("textScale");
  const [themeMode, setThemeMode] = useSetting("themeMode");

  return (
    <main className={styles.page}>
      <TitleBar title="组件" />
      <div className={styles.controls}>
        <ChoiceChips
          label="文字大小"
          options={TEXT_SCALES}
          value={textScale}
          onChange={setTextScale}
        />
        <ChoiceChips label="主题" options={THEMES} value={themeMode} onChange={setThemeMode} />
        <nav>
          {groups.map(({ title }, index) => (
            <button
              key={title}
              type="button"
              onClick={() => list.current?.children[index]?.scrollIntoView({ behavior: "smooth" })}
            >
              {title}
            </button>
          ))}
        </nav>
      </div>
      <div ref={list} className={styles.list}>
        {groups.map((group) => (
          <GroupView key={group.title} group={group} />
        ))}
      </div>
    </main>
  );
}

/**
 * The stored setting only seeds the state on the first render; later changes come through the
 * returned function.
 */
function useSetting(name: "textScale" | "themeMode") {
  const [value, setValue] = useState(readSetting(name));
  // Updates the chip at once and saves without waiting for the write to finish.
  const change = (next: number) => {
    setValue(next);
    void writeSetting(name, next);
  };
  return [value, change] as const;
}

/**
 * A group may leave out specimens or actions; the empty defaults then render no buttons or
 * figures.
 */
function GroupView({ group: { title, specimens = {}, actions = {} } }: { group: GalleryGroup }) {
  return (
    <section aria-label={title}>
      <h2>{title}</h2>
      <div className={styles.actions}>
        {Object.entries(actions).map(([name, run]) => (
          <button key={name} type="button" onClick={() => void runAndTell(run)}>
            {name}
            <Icon name="chevronRight" size={18} />
          </button>
        ))}
      </div>
      <div className={styles.specimens}>
        {Object.entries(specimens).map(([name, Specimen]) => (
          <figure key={name}>
            <figcaption>{name}</figcaption>
            <Specimen />
          </figure>
        ))}
      </div>
    </section>
  );
}

/**
 * Awaiting works for plain values and promises alike. Undefined means there is nothing to tell,
 * while null, false or an empty array still gets a toast, for example "结果：[]".
 */
async function runAndTell(run: () => unknown) {
  const result = await run();
  if (result !== undefined) CustomSnackBar.showCenterToast(`结果：${JSON.stringify(result)}`);
}
