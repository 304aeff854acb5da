/*
 * Shows the person's own profile as a list of parts, each of which opens its own page for editing.
 * Nothing is passed to those pages and nothing comes back from them: all of them share the
 * observable profile, so a saved change shows here by itself. Without a login a request to log in
 * takes the place of the parts.
 */
import { observer } from "mobx-react-lite";
import type { ReactElement } from "react";
import { session } from "../../../api/Session";
import { useEachVisit } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { square } from "../../../media/ShownSize";
import { ownProfile } from "../../../services/ownProfile";
import { CardRow } from "../../../ui/CardRow";
import { Icon } from "../../../ui/Icon";
import { LoadingView } from "../../../ui/LoadingView";
import { LoginFirst } from "../../../ui/LoginFirst";
import { LoadFailed } from "../../../ui/NoData";
import { TitleBar } from "../../../ui/TitleBar";
import { AvatarEditPage } from "./AvatarEditPage";
import { BackgroundEditPage } from "./BackgroundEditPage";
import { NicknameEditPage } from "./NicknameEditPage";
import styles from "./ProfilePage.module.css";
import { SignatureEditPage } from "./SignatureEditPage";

export const ProfilePage = observer(() => {
  // Refreshes on each visit and not just at the first, so that returning to the page also asks for
  // the present profile.
  useEachVisit(() => void ownProfile.refresh());
  return (
    <main className={styles.page}>
      <TitleBar title="编辑资料" />
      {session.isAuthenticated ? <Parts /> : <LoginFirst text="登录后编辑资料" />}
    </main>
  );
});

const Parts = observer(() => {
  const { current, error } = ownProfile;
  // A failure takes the whole view only while there is no profile. If a later refresh fails, the
  // parts stay visible with what was loaded before.
  if (!current && error)
    return <LoadFailed error={error} onRetry={() => void ownProfile.refresh()} />;
  // Must come after the test for an error, or a failed first load would show as loading without
  // end.
  if (!current) return <LoadingView />;

  const { name, avatarUrl, backgroundUrl, bio } = current;
  return (
    <>
      <button
        type="button"
        className={styles.avatar}
        aria-label="更换头像"
        onClick={() => edit(<AvatarEditPage />)}
      >
        <span>
          <CustomAvatar url={avatarUrl} name={name} size={86} />
        </span>
        <i>
          <Icon name="camera" size={16} />
        </i>
      </button>
      <div className={styles.card}>
        <CardRow label="昵称" onTap={() => edit(<NicknameEditPage />)}>
          {name || "未设置"}
        </CardRow>
        <CardRow label="背景图" onTap={() => edit(<BackgroundEditPage />)}>
          <span className={styles.thumbnail}>
            {backgroundUrl ? (
              <CachedImage
                url={backgroundUrl}
                shown={square(36)}
                errorView={<Icon name="picture" size={20} />}
              />
            ) : (
              <Icon name="picture" size={20} />
            )}
          </span>
        </CardRow>
        <CardRow label="个性签名" onTap={() => edit(<SignatureEditPage />)}>
          {bio || "待完善"}
        </CardRow>
      </div>
    </>
  );
});

/**
 * The login is tested at the tap too, since the session may have changed since the parts were
 * drawn.
 */
function edit(page: ReactElement): void {
  if (session.requireLogin()) void pages.openPage(page);
}
