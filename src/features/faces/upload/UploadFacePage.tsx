/*
 * Shows the form for adding or editing a face, or a login page when `useOwnPage` returns false.
 * `FaceFormView` creates one `FaceController` for its page and hands it to the details form and
 * the photo list, so both work on the same state. The footer button runs `finish`, which asks
 * about missing pictures first and removes the page only once the controller reports success.
 */
import { observer } from "mobx-react-lite";
import { type MouseEvent, useEffect } from "react";
import type { FaceVisit } from "../uploadFacePage";
import { usePage, usePageController } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import { decide, decideByTap } from "../../../ui/decide";
import { FormPage } from "../../../ui/form/FormPage";
import { showFirstMistake } from "../../../ui/form/showFirstMistake";
import { GradientButton } from "../../../ui/GradientButton";
import { LoginFirstPage } from "../../../ui/LoginFirstPage";
import { showLoading } from "../../../ui/showLoading";
import { FaceController } from "./FaceController";
import { FaceDetailsForm } from "./FaceDetailsForm";
import { FacePhotos } from "./FacePhotos";
import { useOwnPage } from "../../../ui/useOwnPage";
import styles from "./UploadFacePage.module.css";
import { LARGEST_UPLOAD_MB } from "../../../upload/uploadLimits";

/**
 * The size in the last hint comes from the shared upload limits, so the text changes along with
 * them.
 */
const HINTS = [
  "填写人脸名称后，可直接上传图片",
  "系统会自动创建人脸记录",
  "可上传多张人脸图片，不限角度",
  "建议上传清晰、光线充足的照片",
  `支持JPG、PNG格式，单张图片不超过${LARGEST_UPLOAD_MB.face}MB`,
];

export const UploadFacePage = observer(({ visit }: { visit: FaceVisit }) =>
  useOwnPage() ? (
    <FaceFormView visit={visit} />
  ) : (
    <LoginFirstPage title="上传人脸" text="登录后上传人脸" />
  ),
);

const FaceFormView = observer(({ visit }: { visit: FaceVisit }) => {
  const page = usePage();
  // The callback ties whatever the controller wants kept to this page's entry in the stack.
  const face = usePageController(() => new FaceController(visit, (kept) => pages.keep(page, kept)));
  const { isCreating } = face;
  // The effect returns what `showLoading` gives back, so React runs it as the cleanup when
  // creation ends or the page unmounts.
  useEffect(() => (isCreating ? showLoading("正在创建人脸记录...") : undefined), [isCreating]);

  async function finish({ currentTarget }: MouseEvent) {
    // Found before the first await, while the tapped button is still in its place on the page.
    const place = currentTarget.closest("main");
    // Both branches yield the `once` that `face.finish` requires. With 2 missing pictures the
    // person has to confirm; with 0 the tap itself counts as the decision.
    const once = face.missing > 0 ? await askToFinish(face.missing) : decideByTap();
    if (!once) return;
    if (await face.finish(once)) pages.remove(page);
    else if (place) showFirstMistake(place);
  }

  return (
    <FormPage
      title={face.isEdit ? "编辑人脸" : "上传人脸"}
      isLocked={face.isFinishing}
      footer={
        <GradientButton
          busy={face.isFinishing}
          disabled={!face.canFinish}
          onClick={(event) => void finish(event)}
        >
          {face.isBusy ? "图片处理中..." : "完成"}
        </GradientButton>
      }
    >
      <FaceDetailsForm face={face} />
      <FacePhotos face={face} />
      <aside className={styles.hints}>
        <h2>上传提示</h2>
        <ul>
          {HINTS.map((hint) => (
            <li key={hint}>{hint}</li>
          ))}
        </ul>
      </aside>
    </FormPage>
  );
});

const askToFinish = (missing: number) =>
  decide({
    title: `${missing}张图片没有上传成功`,
    text: "现在完成，这些图片不会保存。",
    cancelLabel: "返回",
    confirmLabel: "完成",
  });
