/*
 * Places the article editor in a card with its length, the upload progress and a button for
 * pictures. React owns only the empty `div`; `ArticleBody` fills it and works with the controller
 * directly. `Frame` observes the length and the progress, so that these redraw without the editor
 * being made anew.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect, useRef } from "react";
import { Field, FieldFoot } from "../../../ui/form/Field";
import { Icon } from "../../../ui/Icon";
import { ArticleBody } from "./ArticleBody";
import { type ArticleController, LONGEST_BODY } from "./ArticleController";
import styles from "./BodyCard.module.css";

interface Props {
  controller: ArticleController;
  onFocus: (isFocused: boolean) => void;
}

export function BodyCard({ controller, onFocus }: Props) {
  const place = useRef<HTMLDivElement>(null);

  // The editor takes the parts once, when it is made. Later text flows from it to the controller,
  // so the parts are left out of the dependencies; otherwise typing would rebuild the editor.
  useEffect(() => {
    const element = place.current!;
    const body = new ArticleBody(element, controller.article.parts, controller);
    const stop = controller.begin(body);
    return () => {
      // Stops the updates of pictures before their elements go. Emptying the `div` lets a later
      // run of the effect start without the old editor's elements.
      stop();
      element.replaceChildren();
    };
  }, [controller]);

  return (
    <Frame controller={controller}>
      <div
        ref={place}
        className={styles.body}
        onFocus={() => onFocus(true)}
        onBlur={() => onFocus(false)}
      />
    </Frame>
  );
}

const Frame = observer((props: { controller: ArticleController; children: ReactNode }) => {
  const { controller, children } = props;
  const { length } = controller;
  const { progress, obstacle } = controller.pictures;
  // The length turns wrong only above the limit, as in the controller's own check. Progress is
  // hidden while there is an obstacle.
  return (
    <Field isWrong={length > LONGEST_BODY}>
      {() => (
        <>
          {children}
          <FieldFoot length={length} longest={LONGEST_BODY}>
            <PictureButton controller={controller} />
            {progress && !obstacle && (
              <span role="status">
                上传中 {progress.current}/{progress.total}
              </span>
            )}
          </FieldFoot>
        </>
      )}
    </Field>
  );
});

export function PictureButton({ controller }: { controller: ArticleController }) {
  return (
    <button
      type="button"
      className={styles.picture}
      aria-label="插入图片"
      // Keeps the focus in the editor, as pictures are inserted at its caret.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => void controller.addPictures()}
    >
      <Icon name="picture" />
    </button>
  );
}
