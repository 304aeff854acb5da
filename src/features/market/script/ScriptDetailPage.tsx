/*
 * Shows one market script with its facts, cast, first episode and actions. It creates the
 * controller for the visit and reads everything from it. The content fills in two stages: whatever
 * the script itself tells appears as soon as it is known, and the parts taken from the preview
 * follow once the details have loaded.
 */
import { observer } from "mobx-react-lite";
import { usePage, usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CartButton } from "../../../services/market/CartButton";
import type { MarketScriptVisit } from "../../../services/market/marketScriptPage";
import { DefaultGradientBackground } from "../../../ui/DefaultGradientBackground";
import { LoadFailed } from "../../../ui/NoData";
import { TitleBar } from "../../../ui/TitleBar";
import { Cast } from "./Cast";
import { FirstEpisodePreview } from "./FirstEpisodePreview";
import { ScriptActions } from "./ScriptActions";
import { ScriptDetailController } from "./ScriptDetailController";
import styles from "./ScriptDetailPage.module.css";
import { ScriptHeader } from "./ScriptHeader";
import { Skeleton } from "./Skeleton";

export const ScriptDetailPage = observer(({ visit }: { visit: MarketScriptVisit }) => {
  const page = usePage();
  // The controller gets a way to close exactly this page, not whichever is on top when a deletion
  // has finished.
  const detail = usePageController(
    () => new ScriptDetailController(visit, () => pages.remove(page)),
  );
  // The person may come back from the cart or from the imported script, so the details are loaded
  // again.
  useReturn(() => void detail.load());

  return (
    <DefaultGradientBackground>
      <TitleBar title="剧本详情">
        <CartButton />
      </TitleBar>
      <Content detail={detail} />
    </DefaultGradientBackground>
  );
});

/**
 * With a script from the opener, header, description and actions show at once, above a skeleton
 * for the rest. Without one, two skeletons show, the first with a cover, and there are no actions
 * yet.
 */
const Content = observer(({ detail }: { detail: ScriptDetailController }) => {
  const { script, preview, error, tie } = detail;
  // Replaces the whole content, actions included. The controller holds back errors of a mere
  // reload, so this doesn't wipe out a page in use unless the script is gone.
  if (error !== undefined) return <LoadFailed error={error} onRetry={() => void detail.load()} />;
  return (
    <>
      <div className={styles.scroller}>
        {script ? <ScriptHeader script={script} tie={tie} /> : <Skeleton hasCover />}
        {script && script.tags.length > 0 && (
          <section>
            <h2>标签</h2>
            <p className={styles.tags}>
              {script.tags.map((tag) => (
                <span key={tag}>{tag}</span>
              ))}
            </p>
          </section>
        )}
        {script && (
          <section>
            <h2>简介</h2>
            <p className={styles.prose}>{script.description}</p>
          </section>
        )}
        {preview && preview.characters.length > 0 && <Cast characters={preview.characters} />}
        {script && preview?.hasText && (
          <FirstEpisodePreview count={script.episodeCount} episode={preview.firstEpisode} />
        )}
        {!preview && <Skeleton />}
      </div>
      {script && <ScriptActions detail={detail} script={script} />}
    </>
  );
});
