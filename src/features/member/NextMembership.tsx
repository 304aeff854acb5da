/*
 * Tells in one sentence which tier follows when the present one ends and until when, and renders
 * nothing without a next membership.
 */
import { observer } from "mobx-react-lite";
import { ownMembership } from "../../services/ownMembership";
import { tierOf } from "./tiers";

export const NextMembership = observer(() => {
  const { next, tier } = ownMembership;
  if (!next) return null;
  return (
    <p>
      {tierOf(tier).name}到期后，{tierOf(next.tier).name}继续至 {next.formattedExpiryDate}
    </p>
  );
});
