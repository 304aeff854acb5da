import { observer } from "mobx-react-lite";
import { type ReactElement, type ReactNode, useEffect } from "react";
import { session } from "../../../api/Session";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { ownProfile } from "../../../services/ownProfile";
import { Icon } from "../../../ui/Icon";
import { TitleBar } from "../../../ui/TitleBar";
import { AvatarEditPage } from "./AvatarEditPage";
import { BackgroundEditPage } from "./BackgroundEditPage";
import { NicknameEditPage } from "./NicknameEditPage";
import styles from "./ProfilePage.module.css";
import { SignatureEditPage } from "./SignatureEditPage";

/** What others see of the signed-in person, each part leading to where it is changed. */
export const ProfilePage = observer(() => {
  const { name, avatarUrl, backgroundUrl, bio } = ownProfile.current ?? {};
  useEffect(() => void ownProfile.refresh(), []);
  const nobody = <Icon name="person" size={44} />;

  return (
    <main className={styles.page}>
      <TitleBar title="编辑资料" />
      <button
        type="button"
        className={styles.avatar}
        aria-label="更换头像"
        onClick={() => edit(<AvatarEditPage />)}
      >
        <span>
          {avatarUrl ? (
            <CachedImage url={avatarUrl} placeholder={<span />} errorView={nobody} />
          ) : (
            nobody
          )}
        </span>
        <i>
          <Icon name="camera" size={16} />
        </i>
      </button>
      <div className={styles.rows}>
        <Row label="昵称" page={<NicknameEditPage />}>
          {name || <em>未设置</em>}
        </Row>
        <Row label="背景图" page={<BackgroundEditPage />}>
          <span className={styles.thumbnail}>
            {backgroundUrl ? (
              <CachedImage url={backgroundUrl} errorView={<Icon name="picture" size={20} />} />
            ) : (
              <Icon name="picture" size={20} />
            )}
          </span>
        </Row>
        <Row label="个性签名" page={<SignatureEditPage />}>
          {bio || <em>待完善</em>}
        </Row>
      </div>
    </main>
  );
});

function Row({
  label,
  page,
  children,
}: {
  label: string;
  page: ReactElement;
  children: ReactNode;
}) {
  return (
    <button type="button" onClick={() => edit(page)}>
      <span>{label}</span>
      <span className={styles.value}>{children}</span>
      <Icon name="chevronRight" size={18} />
    </button>
  );
}

function edit(page: ReactElement): void {
  if (session.requireLogin()) void pages.openPage(page);
}
