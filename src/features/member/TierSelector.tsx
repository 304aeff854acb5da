/*
 * Shows the tiers as a row of cards and marks the one that `member.tier` yields, whether it was
 * tapped or preselected. A tap goes to the controller, and the observer then renders the new
 * selection and scrolls its card into view.
 */
import { observer } from "mobx-react-lite";
import type { MemberController } from "./MemberController";
import { TIERS, type Tier } from "./tiers";
import styles from "./TierSelector.module.css";

export const TierSelector = observer(({ member }: { member: MemberController }) => (
  <div className={styles.tiers}>
    {TIERS.map((tier) => (
      <button
        key={tier.id}
        type="button"
        data-tier={tier.id}
        aria-pressed={tier === member.tier}
        ref={tier === member.tier ? bringIntoSight : undefined}
        onClick={() => member.selectTier(tier)}
      >
        {tier.id !== "free" && tier.badge && <mark>{tier.badge}</mark>}
        <img src={tier.emblem} alt="" width={48} height={48} />
        <strong>{tier.name}</strong>
        <small>{tier.nameEn}</small>
        <b>{priceOf(tier)}</b>
      </button>
    ))}
  </div>
));

/**
 * Being one constant function, it runs when a card becomes the selected one, not on each render.
 * React also calls a ref with null on detaching, hence the `?.`.
 */
const bringIntoSight = (card: Element | null) =>
  card?.scrollIntoView({ behavior: "smooth", block: "nearest", inline: "center" });

/**
 * Uses the monthly offer, so pro reads "¥99/月起".
 */
const priceOf = (tier: Tier) => (tier.id === "free" ? "免费" : `¥${tier.offers.month.price}/月起`);
