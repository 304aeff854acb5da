/*
 * Shows the settings menu, whose rows open other pages or start an action. The session decides the
 * account part: a signed-in person gets the own rows and a button to sign out, a guest gets rows
 * that lead to login. The profile and membership are renewed on mount, on a change of account and
 * on return to the page, and openMembership picks its target from the membership held at the tap.
 * Signing out asks first, then ends the session and goes to the login page.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { session } from "../../api/Session";
import { lossOnSignOut } from "../../chat/lossOnSignOut";
import { S } from "../../i18n/S";
import { OneAtATime } from "../../kernel/OneAtATime";
import { useReturn } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { appCache } from "../../media/appCache";
import { CustomAvatar } from "../../media/CustomAvatar";
import { ownMembership } from "../../services/ownMembership";
import { ownFace } from "../../services/ownFace";
import { ownProfile } from "../../services/ownProfile";
import { CardRow } from "../../ui/CardRow";
import { confirm } from "../../ui/confirm";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./SettingsPage.module.css";

/**
 * Returns a handler and opens nothing yet, so it can be called during render to fill onTap.
 */
const open = (location: string) => () => void pages.open(location);
const logIn = () => void session.login();

export const SettingPage = observer(() => {
  const personId = session.currentUser?.id;
  // Runs again when personId changes, so a login or a change of account renews the data while the
  // page stays mounted.
  useEffect(refresh, [personId]);
  useReturn(refresh);

  return (
    <main className={styles.page}>
      <TitleBar title={S.settings} />
      <div className={styles.card}>{session.isAuthenticated ? <OwnRows /> : <GuestRows />}</div>
      <div className={styles.card}>
        <CardRow label="会员中心" onTap={openMembership} />
      </div>
      <div className={styles.card}>
        <CardRow label={S.privacySettings} onTap={open("/privacySetting")} />
        <CardRow label="权限管理" onTap={open("/setting/permission")} />
      </div>
      <div className={styles.card}>
        <h2 className={styles.caption}>外观</h2>
        <CardRow label="字体大小" onTap={open("/setting/formatsize")} />
        <CardRow label="主题颜色" onTap={open("/setting/theme")} />
        <CardRow label={S.language} onTap={open("/setting/language")} />
      </div>
      <div className={styles.card}>
        <CardRow label="通知设置" onTap={open("/setting/notification")} />
        <CardRow label="关于" onTap={open("/about")} />
        <CardRow label={S.clearCache} onTap={cleanCache} />
        <CardRow label="帮助与反馈" onTap={open("/feedback")} />
      </div>
      {session.isAuthenticated && (
        <div className={styles.card}>
          <button type="button" className={styles.logOut} onClick={() => void logOut()}>
            退出登录
          </button>
        </div>
      )}
    </main>
  );
});

/**
 * An observer of its own, so changes in what ownFace reads redraw these rows and not the whole
 * menu.
 */
const OwnRows = observer(() => {
  const { name, avatarUrl } = ownFace(S.notSet);
  return (
    <>
      <CardRow label="个人信息" onTap={open("/profile")}>
        <CustomAvatar url={avatarUrl} name={name} size={32} />
      </CardRow>
      <CardRow label="账号与安全" onTap={open("/account/security")} />
      <CardRow label="注销账号" onTap={open("/setting/delete-account")} />
    </>
  );
});

/**
 * Without an account there is nothing to show, so both rows lead to login and not to their usual
 * pages.
 */
const GuestRows = () => (
  <>
    <CardRow label="个人信息">
      <button type="button" className={styles.logIn} onClick={logIn}>
        {S.login}
      </button>
    </CardRow>
    <CardRow label="账号与安全" onTap={logIn} />
  </>
);

/**
 * Starts both requests and waits for neither. It must return nothing, since useEffect takes a
 * returned function for its cleanup.
 */
function refresh(): void {
  void ownProfile.refresh();
  void ownMembership.refresh();
}

/** While the membership is unknown, opens the benefits page, which waits for it. */
function openMembership(): void {
  // With isValid false and isKnown false this is true and opens the benefits. Only a membership
  // that is known and not valid leads to the other page.
  const mayBeMember = ownMembership.isValid || !ownMembership.isKnown;
  void pages.open(mayBeMember ? "/member/benefits" : "/member/vip");
}

function cleanCache(): void {
  // Both sides must be large enough: a window of 1280 by 800 asks in place, one of 1280 by 600
  // opens the cache page. The size is read at the tap, so a resized window counts as it is then.
  if (innerWidth >= 960 && innerHeight >= 648) void appCache.askToClear();
  else void pages.open("/setting/cache");
}

/**
 * Lives outside the component, so the guard outlasts a remount of the page.
 */
const loggingOut = new OneAtATime();

const logOut = () =>
  loggingOut.run(async () => {
    // Relies on a signed-in person. The button that leads here is drawn only while the session is
    // authenticated.
    const { id } = session.currentUser!;
    const title = "确定要退出登录？";
    // The text about what will be lost is awaited before the dialog opens, as the dialog shows it.
    // A refusal ends here, with the session untouched.
    if (!(await confirm({ title, text: await lossOnSignOut(id), confirmLabel: "确定退出" })))
      return;
    await session.logout();
    // Reached only after logout has succeeded; if it rejects, the pages stay as they are.
    pages.reset("/login");
  });
