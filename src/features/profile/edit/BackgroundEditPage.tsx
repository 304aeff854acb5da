/*
 * Shows the person's own profile background and lets them replace or download it. The controller
 * does both, and either button is disabled while it is busy. Without an address the page shows a
 * plain colour, and a download then draws a solid background instead of fetching a file.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../../kernel/PageContext";
import { CachedImage } from "../../../media/CachedImage";
import { FormFooter } from "../../../ui/form/FormFooter";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { OwnPictureController } from "./OwnPictureController";
import styles from "./PictureEditPage.module.css";
import { SOLID_BACKGROUND } from "./solidBackground";

export const BackgroundEditPage = observer(() => {
  // Shares its class with the avatar page; this field name selects the background's address, its
  // crop with a fixed aspect ratio and its own messages.
  const background = usePageController(() => new OwnPictureController("backgroundUrl"));

  return (
    <main className={styles.page}>
      <TitleBar title="背景图" />
      <div className={styles.stage}>
        <div className={styles.background}>
          {background.url ? (
            <CachedImage url={background.url} shown="whole" fit="contain" placeholder={<span />} />
          ) : (
            <div style={{ height: "100%", backgroundColor: SOLID_BACKGROUND }} />
          )}
        </div>
      </div>
      <FormFooter>
        <GradientButton disabled={background.isBusy} onClick={() => void background.change()}>
          更换背景图
        </GradientButton>
        <GradientButton disabled={background.isBusy} onClick={() => void background.download()}>
          下载
        </GradientButton>
      </FormFooter>
    </main>
  );
});
