import { observer } from "mobx-react-lite";
import { useState } from "react";
import { S } from "../../i18n/S";
import { bestEffort } from "../../kernel/bestEffort";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { readSetting, writeSetting } from "../../storage/settings";
import { Slider } from "../../ui/Slider";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./FormatSizePage.module.css";
import { nearestTextSize, TEXT_SIZES } from "./textSizes";

export const FormatSizePage = observer(() => {
  const page = usePage();
  const [size, setSize] = useState(() => nearestTextSize(readSetting("textScale")));
  const { scale, name } = TEXT_SIZES[size]!;

  function save() {
    bestEffort(writeSetting("textScale", scale));
    pages.remove(page);
  }

  return (
    <main className={styles.page}>
      <TitleBar title="字体大小">
        <button type="button" className={styles.save} onClick={save}>
          保存
        </button>
      </TitleBar>
      <p className={styles.hint} style={{ fontSize: 14 * scale }}>
        拖动下面的滑块，可设置字体大小，选择合适的大小后，点击保存即可
      </p>
      <div className={styles.scale}>
        <output>{S[name]}</output>
        <span className={styles.small}>T</span>
        <Slider
          label="字体大小"
          min={0}
          max={TEXT_SIZES.length - 1}
          value={size}
          valueText={S[name]}
          onChange={setSize}
        />
        <span className={styles.large}>T</span>
      </div>
    </main>
  );
});
