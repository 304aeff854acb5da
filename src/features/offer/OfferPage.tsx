/*
 * Shows the form for offering one script and publishes it from either of two buttons. The
 * controller is created with the page and loads again when the person returns. The sections appear
 * once both form and script are there; until then the page shows that it is loading, or the error
 * with a retry. After a successful publish the page closes, together with the script's page if
 * that lies directly below.
 */
import { observer } from "mobx-react-lite";
import { type MouseEvent, useEffect } from "react";
import { usePage, usePageController, useReturn } from "../../kernel/PageContext";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { type OfferVisit, scriptPage } from "../../scripts/scriptPages";
import { FormPage } from "../../ui/form/FormPage";
import { FormSection } from "../../ui/form/FormSection";
import { showFirstMistake } from "../../ui/form/showFirstMistake";
import { GradientButton } from "../../ui/GradientButton";
import { LoadingView } from "../../ui/LoadingView";
import { LoadFailed } from "../../ui/NoData";
import { Details } from "./Details";
import { OfferController } from "./OfferController";
import styles from "./OfferPage.module.css";
import { Summary } from "./Summary";
import { useOwnPage } from "../../ui/useOwnPage";
import { TagsAndPrice } from "./TagsAndPrice";

export const OfferPage = observer(({ visit }: { visit: OfferVisit }) => {
  const page = usePage();
  const offer = usePageController(() => new OfferController(visit));
  useEffect(() => pages.keep(page, visit), [page, visit]);
  // Loading merges rather than replaces, so what was typed survives the return.
  useReturn(() => void offer.load());
  useOwnPage();
  const { form, script, error } = offer;
  // Locks the form and both buttons, so that nothing is edited or sent twice meanwhile.
  const isPublishing = offer.publishing.isBusy;

  async function publish({ currentTarget }: MouseEvent) {
    // Found before the wait, since an event's currentTarget is only set while the event is being
    // handled.
    const place = currentTarget.closest("main");
    // False doesn't always mean a mistake in the form: a missing login, a missing decision or a
    // failed request gives it too.
    if (await offer.publish()) closeWithScript(page);
    else if (place) showFirstMistake(place);
  }

  return (
    <FormPage
      title="上传到剧本市场"
      isWarm
      isLocked={isPublishing}
      actions={
        <button
          type="button"
          className={styles.publish}
          disabled={!script || isPublishing}
          onClick={(event) => void publish(event)}
        >
          发布
        </button>
      }
      footer={
        <GradientButton
          busy={isPublishing}
          disabled={!script}
          onClick={(event) => void publish(event)}
        >
          发布到剧本市场
        </GradientButton>
      }
    >
      {form && script && (
        <>
          <Details offer={offer} form={form} coverUrl={script.coverImageUrl} />
          <TagsAndPrice offer={offer} form={form} />
          <Summary script={script} />
          <Notes />
        </>
      )}
      {!script && !error && <LoadingView />}
      {!script && error !== undefined && (
        <LoadFailed error={error} onRetry={() => void offer.load()} />
      )}
    </FormPage>
  );
});

const Notes = () => (
  <FormSection title="发布说明">
    <ul className={styles.notes}>
      <li>• 发布后剧本将公开到剧本市场，其他用户可以浏览和购买</li>
      <li>• 请确保剧本内容完整且符合相关规范</li>
      <li>• 发布后可以到"我的剧本"中管理已发布的内容</li>
      <li>• 再次发布会更新标题、价格和内容，已购买的用户保留购买时的内容</li>
    </ul>
  </FormSection>
);

function closeWithScript(page: PageEntry): void {
  // Undefined if this page is the lowest, because index -1 holds nothing.
  const below = pages.entries[pages.entries.indexOf(page) - 1];
  // The script's page goes first, while it is still covered, so it doesn't come to the top in
  // between. Any other page below stays, and the person lands on it.
  if (below?.content.route === scriptPage.to({}).location) pages.remove(below);
  pages.remove(page);
}
