/*
 * Lays out the membership page: tier cards, the membership that follows the present one, billing
 * periods, the features of the chosen tier and a bar with the buy button. One `MemberController`
 * is shared with both selectors, so a tap on a card changes the period prices, the feature list
 * and the button together. After a successful purchase the page gives way to the benefits page.
 */
import { observer } from "mobx-react-lite";
import { S } from "../../i18n/S";
import { usePage, usePageController, useReturn } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { ownMembership } from "../../services/ownMembership";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import { UrlOpen } from "../../ui/UrlOpen";
import { Comparison } from "./Comparison";
import { MemberController } from "./MemberController";
import styles from "./MemberPage.module.css";
import { NextMembership } from "./NextMembership";
import { PeriodSelector } from "./PeriodSelector";
import { TierSelector } from "./TierSelector";

const BENEFITS = "/member/benefits";

export const MemberPage = observer(() => {
  const page = usePage();
  // Built through a factory, so the choices belong to this page's controller and not to a single
  // render.
  const member = usePageController(() => new MemberController());
  const { tier } = member;
  // Ownership may have changed while another page was on top, so it is read again on return.
  useReturn(() => void ownMembership.refresh());

  async function buy() {
    if (!(await member.buy())) return;
    // If the benefits page lies right below, removing this page uncovers it. Replacing in that
    // case would leave two benefits pages in a row.
    if (pages.previousRoute === BENEFITS) pages.remove(page);
    else pages.replace(page, BENEFITS);
  }

  return (
    <DefaultGradientBackground>
      <TitleBar title="会员中心" />
      <div className={styles.scroller}>
        <TierSelector member={member} />
        <NextMembership />
        {tier.id !== "free" && <PeriodSelector member={member} tier={tier} />}
        <section className={styles.card} data-tier={tier.id}>
          <h2>
            <img src={tier.emblem} alt="" width={24} height={24} />
            {tier.name} 功能权益
          </h2>
          <ul>
            {tier.features.map((feature) => (
              <li key={feature}>
                <Icon name="checkCircle" size={18} />
                {feature}
              </li>
            ))}
          </ul>
        </section>
        <Comparison />
      </div>
      <footer className={styles.bar}>
        {tier.id === "free" ? (
          <GradientButton disabled>
            {ownMembership.isValid ? "会员已包含" : "当前方案"}
          </GradientButton>
        ) : (
          <GradientButton onClick={() => void buy()}>立即购买</GradientButton>
        )}
        <nav>
          <button type="button" onClick={UrlOpen.openPrivacyPolicy}>
            {S.privacyPolicy}
          </button>
          <button type="button" onClick={UrlOpen.openServiceAgreement}>
            {S.serviceAgreement}
          </button>
          <button type="button" onClick={openTerms}>
            {S.vipPaymentAgreement}
          </button>
        </nav>
      </footer>
    </DefaultGradientBackground>
  );
});

/**
 * Needs no state of the component, so it sits at module level. It is read when the component
 * renders, by which time the module has run to its end.
 */
const openTerms = () => void pages.open("/about/vip_payment_agreement");
