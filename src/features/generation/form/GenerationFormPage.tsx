/*
 * Puts the generation form together for pictures or videos and ties its controller to the page.
 * The sections get the same `FormController`, read what they show from it and write choices back
 * to it, so they need no props from one another. Sections such as the frames and the scenes decide
 * for themselves whether they have anything to show. The page itself only tells a remake of a post
 * from a free form.
 */
import { observer } from "mobx-react-lite";
import type { FormVisit } from "../../../generation/formPages";
import type { WorkKind } from "../../../generation/GenerationModel";
import { bestEffort } from "../../../kernel/bestEffort";
import { usePage, usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { CachedImage } from "../../../media/CachedImage";
import { partOfScreen } from "../../../media/ShownSize";
import { useKeyboardHeight } from "../../../platform/useKeyboardHeight";
import { Icon } from "../../../ui/Icon";
import { TitleBar } from "../../../ui/TitleBar";
import { useComeback } from "../../../ui/useComeback";
import { EffectRow } from "./EffectRow";
import { FormController } from "./FormController";
import { Frames } from "./Frames";
import { GenerateBar } from "./GenerateBar";
import styles from "./GenerationFormPage.module.css";
import { openModelSheet } from "./ModelSheet";
import { AudioBox, PromptBox } from "./PromptBox";
import { ReferencePictures } from "./ReferencePictures";

interface Props {
  kind: WorkKind;
  visit: FormVisit;
}

export const GenerationFormPage = observer(({ kind, visit }: Props) => {
  const page = usePage();
  // The callback stores the visit with the page, so that a reload can build the controller from it
  // again.
  const form = usePageController(
    () => new FormController(kind, visit, (kept) => pages.keep(page, kept)),
  );
  usePageController(() => form.memory);
  // While another page was in front, the price may have changed, a run may have ended or a file
  // may have been deleted, so all of this is checked again.
  useReturn(() => {
    void form.price.refresh();
    bestEffort(form.look());
  });
  // `enter` clears the failure as soon as loading starts again, so an old one is not retried after
  // a success.
  useComeback(form.modelsFailure, () => form.loadModels());
  // Passed to the bar, which moves up by this much to stay above the keyboard.
  const keyboardHeight = useKeyboardHeight();

  // A remake has no model button and no prompt box, and gets the audio box in their stead, above
  // the pictures.
  return (
    <main className={styles.page}>
      <TitleBar title={kind === "image" ? "图片生成" : "视频生成"}>
        {!form.followsOriginal && <ModelButton form={form} />}
      </TitleBar>
      <div className={styles.scroller}>
        <div className={styles.column}>
          <Original visit={visit} />
          {form.followsOriginal && <AudioBox form={form} />}
          <ReferencePictures form={form} />
          <Frames form={form} />
          {!form.followsOriginal && <PromptBox form={form} />}
          <EffectRow form={form} />
        </div>
      </div>
      <GenerateBar form={form} raisedBy={keyboardHeight} />
    </main>
  );
});

/**
 * Disabled during loading only. After a failure it can still be tapped, and reads "选择模型" if no
 * model is known.
 */
const ModelButton = observer(({ form }: { form: FormController }) => (
  <button
    type="button"
    className={styles.model}
    aria-haspopup="dialog"
    disabled={form.modelsState === "loading"}
    onClick={() => openModelSheet(form)}
  >
    <span>{form.model?.name ?? "选择模型"}</span>
    <Icon name="chevronRight" size={14} />
  </button>
));

/**
 * The post being remade, or nothing in a free form. It is no observer, as the visit is a fixed
 * prop and not observed state.
 */
function Original({ visit: { original } }: { visit: FormVisit }) {
  if (!original) return null;
  return (
    <figure className={styles.original}>
      <CachedImage url={original.coverUrl} shown={partOfScreen(1, 3 / 4)} fit="cover" />
      <figcaption>
        <small>做同款</small>
        <strong>{original.title}</strong>
      </figcaption>
    </figure>
  );
}
