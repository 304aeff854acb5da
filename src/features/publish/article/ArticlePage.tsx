import { observer } from "mobx-react-lite";
import { useState } from "react";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";
import type { ArticleVisit } from "../../../posts/publish/articlePage";
import { DraftService } from "../../../saved/DraftService";
import { GradientButton } from "../../../ui/GradientButton";
import { TitleBar } from "../../../ui/TitleBar";
import { CountedField } from "../components/CountedField";
import { PlaceAndDeclaration } from "../components/PlaceAndDeclaration";
import { useDraftOffer } from "../useDraftOffer";
import { type Article, articleIn, EMPTY } from "./Article";
import { ArticleController, LONGEST_TITLE } from "./ArticleController";
import styles from "./ArticlePage.module.css";
import { BodyCard, PictureButton } from "./BodyCard";

export const ArticlePage = observer(({ visit }: { visit: ArticleVisit }) => {
  const page = usePage();
  const controller = usePageController(
    () => new ArticleController(firstArticle(visit), (kept) => pages.keep(page, kept)),
  );
  useDraftOffer(controller);
  const keyboardHeight = useKeyboardHeight();
  const [isWriting, setWriting] = useState(false);

  async function publish() {
    if (await controller.publish()) pages.remove(page);
  }

  return (
    <main className={styles.page} style={{ paddingBottom: keyboardHeight }}>
      <TitleBar title="发表长文" />
      <div className={styles.scroller} inert={controller.isPublishing}>
        <div className={styles.column}>
          <Title controller={controller} />
          <BodyCard controller={controller} onFocus={setWriting} />
          <Details controller={controller} />
        </div>
      </div>
      {keyboardHeight === 0 && (
        <footer className={styles.footer}>
          <GradientButton
            busy={controller.isPublishing}
            disabled={!controller.isReady}
            onClick={() => void publish()}
          >
            立即发布
          </GradientButton>
        </footer>
      )}
      {keyboardHeight > 0 && isWriting && (
        <div className={styles.tools}>
          <PictureButton controller={controller} />
        </div>
      )}
    </main>
  );
});

function firstArticle({ draftId, unsent }: ArticleVisit): Article {
  const content = unsent ?? DraftService.getDrafts().find(({ id }) => id === draftId);
  return content ? articleIn(content, draftId) : EMPTY;
}

const Title = observer(({ controller }: { controller: ArticleController }) => (
  <CountedField
    hint="请输入帖子标题..."
    value={controller.title}
    onChange={(title) => controller.edit({ title: title.replaceAll("\n", "") })}
    longest={LONGEST_TITLE}
    mostLines={2}
  />
));

const Details = observer(({ controller }: { controller: ArticleController }) => (
  <PlaceAndDeclaration
    city={controller.city}
    onCity={(city) => controller.edit({ city })}
    isAi={controller.isAi}
    ordinary="普通图文"
    onDeclare={(isAi) => controller.edit({ isAi })}
  />
));
