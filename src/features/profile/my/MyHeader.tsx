/*
 * Draws the top of the signed-in person's page, with the background picture as a component of its
 * own. `MyHeader` and `MyBackground` both observe `ownProfile`, so they redraw when it is loaded
 * or edited. Until then the fields are `undefined`, and each text has its own substitute. Taps
 * lead through the small helpers at the end to edit pages, lists or the creation tools.
 */
import { observer } from "mobx-react-lite";
import type { ReactElement } from "react";
import { pages } from "../../../kernel/PageStack";
import { imageAddress } from "../../../media/imageAddress";
import { square } from "../../../media/ShownSize";
import { useBarsAbove } from "../../../media/useBarsAbove";
import { useBrightness } from "../../../media/useBrightness";
import { launchIpRegion } from "../../../services/launchIpRegion";
import { ownProfile } from "../../../services/ownProfile";
import { Icon, type IconName } from "../../../ui/Icon";
import { inform } from "../../../ui/confirm";
import { UsernameText } from "../../../ui/UsernameText";
import { BackgroundEditPage } from "../edit/BackgroundEditPage";
import { SignatureEditPage } from "../edit/SignatureEditPage";
import { ProfileBackground } from "../frame/ProfileBackground";
import styles from "../frame/ProfileHeader.module.css";
import { formatCount } from "../../../ui/format/formatCount";
import { ownFace } from "../../../services/ownFace";

/**
 * The label is also the React key, so two entries must not share one.
 */
const ENTRIES: readonly { icon: IconName; label: string; open: () => unknown }[] = [
  { icon: "picture", label: "图片生成", open: () => pages.open("/create/image-gen") },
  { icon: "film", label: "视频生成", open: () => pages.open("/create/video-gen") },
  { icon: "grid", label: "模板中心", open: () => pages.open("/template-center") },
  { icon: "folder", label: "资产中心", open: () => pages.open("/my/assets") },
];

/** The brightness of the header without a background picture. */
const PLAIN_BRIGHTNESS = 0.2;

/** Keeps the line's height until the profile is loaded. */
const NOT_YET_KNOWN = "\u00a0";

/**
 * The region falls back from the profile to `launchIpRegion` and then to a word for unknown. The
 * bio tells two cases apart: a loaded profile without a bio invites the person to write one, while
 * a profile still on its way shows `NOT_YET_KNOWN`.
 */
export const MyHeader = observer(() => {
  const { current } = ownProfile;
  const { region, bio, fansCount, followingCount, likeCount } = current ?? {};

  return (
    <div className={styles.header}>
      <button
        type="button"
        className={styles.ground}
        aria-label="更换背景图"
        onClick={() => edit(<BackgroundEditPage />)}
      />
      <div className={styles.identity}>
        <button type="button" className={styles.name} onClick={editProfile}>
          <UsernameText name={ownFace().name} />
        </button>
        <button type="button" className={styles.region} onClick={explainRegion}>
          IP属地：{region || launchIpRegion.province || "未知"}
          <Icon name="warning" size={14} />
        </button>
      </div>
      <button type="button" className={styles.bio} onClick={() => edit(<SignatureEditPage />)}>
        {bio || (current ? "先简单介绍一下自己吧" : NOT_YET_KNOWN)}
      </button>
      <div className={styles.counts}>
        <Count count={fansCount} label="粉丝" onTap={() => openFollows(1)} />
        <Count count={followingCount} label="关注" onTap={() => openFollows(0)} />
        <Count count={likeCount} label="获赞" onTap={() => void pages.open("/messages/likes")} />
        <button type="button" className={styles.edit} onClick={editProfile}>
          编辑主页
        </button>
      </div>
      <nav className={styles.entries} aria-label="快捷入口">
        {ENTRIES.map(({ icon, label, open }) => (
          <button key={label} type="button" onClick={() => void open()}>
            <Icon name={icon} size={18} />
            {label}
          </button>
        ))}
      </nav>
    </div>
  );
});

interface CountProps {
  /**
   * `undefined` means not loaded and shows a dash. A real 0 goes through `formatCount`, so the two
   * can't be confused.
   */
  count: number | undefined;
  label: string;
  onTap: () => void;
}

function Count({ count, label, onTap }: CountProps) {
  return (
    <button type="button" onClick={onTap}>
      <strong>{count === undefined ? "–" : formatCount(count)}</strong> {label}
    </button>
  );
}

/**
 * Gets `isActive` because the bars should follow this picture only while the page is the selected
 * one.
 */
export const MyBackground = observer(({ isActive }: { isActive: boolean }) => {
  const url = ownProfile.current?.backgroundUrl;
  // Measures a small copy of the picture rather than the full one. The hook is also called without
  // a picture, as React needs the same hooks in each render.
  const brightness = useBrightness(url && imageAddress(url, square(20)));
  // `??` keeps a measured brightness of 0, which `||` would replace with the plain value.
  useBarsAbove(brightness ?? PLAIN_BRIGHTNESS, isActive);
  return <ProfileBackground url={url} />;
});

/**
 * The number picks the tab of the follow list: 0 for the people followed, 1 for the fans.
 */
const openFollows = (tab: number) => void pages.open(`/follow-list?initialTab=${tab}`);
const editProfile = () => void pages.open("/profile");
/**
 * Takes a ready element instead of an address, so the edit pages opened this way need no route
 * here.
 */
const edit = (page: ReactElement) => void pages.openPage(page);

const explainRegion = () =>
  void inform(
    "IP属地说明",
    "为维护网络安全、保障良好生态和社区的真实性，根据网络运营商数据，展示用户IP属地信息",
  );
