/*
 * Shows the person's own avatar in large and lets them replace it. Both the picture and the button
 * in the footer start the same change in the controller, which picks, crops and uploads. The page
 * gets the new address through the observable profile and not as a result of the call.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../../kernel/PageContext";
import { CachedImage } from "../../../media/CachedImage";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { ownFace } from "../../../services/ownFace";
import { FormFooter } from "../../../ui/form/FormFooter";
import { GradientButton } from "../../../ui/GradientButton";
import { Spinner } from "../../../ui/Spinner";
import { TitleBar } from "../../../ui/TitleBar";
import { OwnPictureController } from "./OwnPictureController";
import styles from "./PictureEditPage.module.css";

export const AvatarEditPage = observer(() => {
  // The field name decides which address is shown and changed, and which crop and messages are
  // used.
  const avatar = usePageController(() => new OwnPictureController("avatarUrl"));
  // Stands in both when there is no address and when the picture fails to load.
  const nobody = <CustomAvatar url="" name={ownFace().name} size={280} />;

  return (
    <main className={styles.page}>
      <TitleBar title="头像" />
      <div className={styles.stage}>
        <button
          type="button"
          className={styles.avatar}
          aria-label="更换头像"
          onClick={() => void avatar.change()}
        >
          {avatar.url ? (
            <CachedImage
              url={avatar.url}
              shown="whole"
              placeholder={<Spinner size={28} />}
              errorView={nobody}
            />
          ) : (
            nobody
          )}
        </button>
      </div>
      <FormFooter>
        <GradientButton disabled={avatar.isBusy} onClick={() => void avatar.change()}>
          重新选择
        </GradientButton>
      </FormFooter>
    </main>
  );
});
