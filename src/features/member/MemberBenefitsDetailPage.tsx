/*
 * Shows the person's membership: a card with tier and expiry, this month's quota, the benefits and
 * a way to the offers. All parts read the shared ownMembership, which is refreshed on each visit,
 * and redraw when it changes. What a tier offers comes from the tiers table. An expired membership
 * is treated as the free tier for benefits and emblem.
 */
import { observer } from "mobx-react-lite";
import { useEachVisit } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { ownMembership } from "../../services/ownMembership";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { LoadFailed } from "../../ui/NoData";
import { Spinner } from "../../ui/Spinner";
import { TitleBar } from "../../ui/TitleBar";
import styles from "./MemberBenefitsDetailPage.module.css";
import { NextMembership } from "./NextMembership";
import { type Benefit, tierOf } from "./tiers";

/** How many of a tier's benefits are listed under 本月额度 (this month's quota). They come first. */
const MONTHLY = 2;

export const MemberBenefitsDetailPage = observer(() => {
  // The membership can change while another page is open, for instance on the page with the
  // offers.
  useEachVisit(() => void ownMembership.refresh());
  return (
    <DefaultGradientBackground>
      <TitleBar title="会员中心" />
      {ownMembership.isKnown ? <Benefits /> : <Unknown />}
    </DefaultGradientBackground>
  );
});

/**
 * Stands in until the membership is known: a spinner, or the error with a retry. Once it is known,
 * a failed refresh no longer brings this view back.
 */
const Unknown = observer(() => {
  const { error } = ownMembership;
  if (error) return <LoadFailed error={error} onRetry={() => void ownMembership.refresh()} />;
  return (
    <p className={styles.waiting}>
      <Spinner />
    </p>
  );
});

const Benefits = observer(() => {
  const { isValid, tier } = ownMembership;
  // An expired tier keeps its name in ownMembership, so validity has to be checked before its
  // benefits are shown. The list is then cut by position: of 6 benefits, the first 2 are the quota
  // and the other 4 follow below. Quota entries are keyed by label and the others by icon, so
  // these must be unique within their section.
  const { benefits } = tierOf(isValid ? tier : "free");

  return (
    <>
      <div className={styles.scroller}>
        <div className={styles.own}>
          <MemberCard />
          <StatusCard />
        </div>
        <section className={styles.monthly}>
          <h2>本月额度</h2>
          {benefits.slice(0, MONTHLY).map((benefit) => (
            <BenefitView key={benefit.label} benefit={benefit} />
          ))}
        </section>
        <section className={styles.benefits}>
          <h2>会员权益</h2>
          {benefits.slice(MONTHLY).map((benefit) => (
            <BenefitView key={benefit.icon} benefit={benefit} />
          ))}
        </section>
      </div>
      <footer className={styles.bar}>
        <GradientButton onClick={openOffers}>{isValid ? "续费 / 升级" : "立即升级"}</GradientButton>
      </footer>
    </>
  );
});

/**
 * Tells three cases apart: a valid membership with its dates, an expired one, which still shows
 * its tier's name along with 已到期, and the free tier, which gets just the invitation.
 */
const MemberCard = observer(() => {
  const { isValid, tier, formattedExpiryDate, daysLeft } = ownMembership;
  // The emblem follows validity, while the name below follows the tier. An expired member
  // therefore sees the old name beside the free emblem.
  const { emblem } = tierOf(isValid ? tier : "free");

  return (
    <section className={styles.member} data-valid={isValid}>
      <strong>{tierOf(tier).name}</strong>
      {isValid ? (
        <>
          <p>有效期至 {formattedExpiryDate}</p>
          <NextMembership />
          <span>剩余 {daysLeft} 天</span>
        </>
      ) : (
        <p>{tier !== "free" && "已到期，"}开通会员，解锁更多创作权益</p>
      )}
      {ownMembership.isOfDevice && <small>仅显示在本设备开通的会员</small>}
      <img src={emblem} alt="" width={112} height={112} />
    </section>
  );
});

/** Only shown on wide screens. */
const StatusCard = observer(() => {
  // Doesn't read the tier: expired and free members get the same text here, and the difference is
  // told by MemberCard.
  const { isValid, formattedExpiryDate, daysLeft } = ownMembership;
  return (
    <section className={styles.status}>
      <h2>会员状态</h2>
      {isValid ? (
        <>
          <p>到期时间: {formattedExpiryDate}</p>
          <p>剩余天数: {daysLeft} 天</p>
          <button type="button" className={styles.renew} onClick={openOffers}>
            续费 / 升级
          </button>
        </>
      ) : (
        <>
          <p>当前为免费版会员</p>
          <GradientButton onClick={openOffers}>立即升级</GradientButton>
        </>
      )}
    </section>
  );
});

/**
 * Defined below the components that use it, which works because they read it when they render,
 * after the module has run.
 */
const openOffers = () => void pages.open("/member/vip");

/**
 * The label is optional here, but entries in the quota section need one, as it is their key.
 */
const BenefitView = ({ benefit: { icon, value, label } }: { benefit: Benefit }) => (
  <div className={styles.benefit}>
    <Icon name={icon} size={24} />
    <strong>{value}</strong>
    {label && <small>{label}</small>}
  </div>
);
