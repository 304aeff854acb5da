import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { bestEffort } from "../../kernel/bestEffort";
import { readSetting, writeSetting } from "../../storage/settings";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { colorThemeTypes } from "../../ui/theme";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./ColorSelectPage.module.css";
import { ColorSwatch } from "./ColorSwatch";

const [standard, ...others] = colorThemeTypes;

export const ColorSelectPage = observer(() => {
  const isDynamic = readSetting("dynamicColor");
  const chosen = readSetting("customColor");
  return (
    <DefaultGradientBackground>
      <TitleBar title={S.theme} />
      <div className={styles.scroller}>
        <div className={styles.colours}>
          <ColorSwatch
            label="默认"
            colour={standard.color}
            isChosen={!isDynamic && chosen === 0}
            onTap={() => selectColour(0)}
          />
          <ColorSwatch
            label={S.dynamicColor}
            isChosen={isDynamic}
            onTap={() => bestEffort(writeSetting("dynamicColor", true))}
          />
          {others.map(({ label, color }, at) => (
            <ColorSwatch
              key={label}
              label={S.colorThemeList(label)}
              colour={color}
              isChosen={!isDynamic && chosen === at + 1}
              isKept={chosen === at + 1}
              onTap={() => selectColour(at + 1)}
            />
          ))}
        </div>
        {isDynamic && <p className={styles.hint}>{S.dynamicColorMissing}</p>}
      </div>
    </DefaultGradientBackground>
  );
});

function selectColour(index: number): void {
  bestEffort(writeSetting("dynamicColor", false));
  bestEffort(writeSetting("customColor", index));
}
