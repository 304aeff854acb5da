/*
 * Draws the header of another person's page: name, region, bio, counts and the buttons to follow
 * or write. It observes the controller, so what was known beforehand can appear first and the
 * loaded profile replaces it.
 */
import { observer } from "mobx-react-lite";
import { toggleFollow } from "../../../posts/people/toggleFollow";
import { TRY_LATER } from "../../../posts/tellFailure";
import { formatCount } from "../../../ui/format/formatCount";
import { UsernameText } from "../../../ui/UsernameText";
import headerStyles from "../frame/ProfileHeader.module.css";
import styles from "./OtherPersonHeader.module.css";
import type { OtherPersonHomeController } from "./OtherPersonHomeController";
import { openProfilePicture } from "./openProfilePicture";

/**
 * The follow button ignores clicks with a `detail` of 2 or more, so the second click of a double
 * click doesn't undo the first. A press by keyboard has a `detail` of 0 and passes.
 */
export const OtherPersonHeader = observer(({ home }: { home: OtherPersonHomeController }) => {
  const { userId, profile, isFollowed, fansCount } = home;
  // The id replaces a missing name only once the profile is there. Before that the heading stays
  // empty instead of flashing an id.
  const name = home.person.name || (profile ? userId : "");
  // Before loading, the defaults give empty texts and zeros, and `data-known` lets the styles tell
  // these from real values.
  const { region, bio = "", backgroundUrl = "" } = profile ?? {};
  const { followingCount = 0, likeCount = 0 } = profile ?? {};

  return (
    <div className={`${headerStyles.header} ${styles.header}`} data-known={profile !== undefined}>
      <button
        type="button"
        className={headerStyles.ground}
        aria-label="查看背景图"
        onClick={() => openProfilePicture("profile_background", backgroundUrl)}
      />
      <div className={headerStyles.identity}>
        <h1 className={headerStyles.name}>{name && <UsernameText name={name} />}</h1>
        <span className={headerStyles.region}>IP属地：{region || "未知"}</span>
      </div>
      <p className={styles.bio}>{linesOf(bio) || "先简单介绍一下自己吧"}</p>
      <div className={headerStyles.counts}>
        <Count count={fansCount} label="粉丝" />
        <Count count={followingCount} label="关注" />
        <Count count={likeCount} label="获赞" />
      </div>
      <div className={styles.deeds}>
        <button
          type="button"
          className={styles.follow}
          aria-pressed={isFollowed}
          onClick={({ detail }) =>
            detail < 2 && void toggleFollow({ userId, name }, { failureText: TRY_LATER })
          }
        >
          {isFollowed ? "✓ 已关注" : "+ 关注"}
        </button>
        <button type="button" className={styles.message} onClick={() => void home.chat()}>
          私信
        </button>
      </div>
    </div>
  );
});

const Count = ({ count, label }: { count: number; label: string }) => (
  <span>
    <strong>{formatCount(count)}</strong> {label}
  </span>
);

/**
 * Trims each line and drops blank ones: " a \r\n\r\n b" becomes "a\nb". A bio of nothing but
 * spaces ends up empty, so the caller shows its substitute.
 */
function linesOf(text: string): string {
  const lines = text.split(/\r?\n/).map((line) => line.trim());
  return lines.filter(Boolean).join("\n");
}
