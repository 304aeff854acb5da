/*
 * Draws the fields for a face's name, introduction, tags and offer. The values live in
 * `face.form`, even the half-typed tag, and typing goes back through `face.edit`, which replaces
 * the form and so redraws the observers.
 */
import { observer } from "mobx-react-lite";
import { FormSection } from "../../../ui/form/FormSection";
import { TagsField } from "../../../ui/form/TagsField";
import { TextBox } from "../../../ui/form/TextBox";
import { TextField } from "../../../ui/form/TextField";
import { Switch } from "../../../ui/Switch";
import type { FaceController } from "./FaceController";
import styles from "./FaceDetailsForm.module.css";
import { LONGEST_TAG, priceProblem } from "./faceForm";

interface Part {
  face: FaceController;
}

/**
 * `face.nameProblem` stays undefined until the face exists, so a new, empty form doesn't open with
 * an error; `mayPick` reports the missing name instead.
 */
export const FaceDetailsForm = observer(({ face }: Part) => (
  <FormSection title="人脸信息">
    <TextField
      label="名称 *"
      hint="请输入名称（必填）"
      value={face.form.name}
      error={face.nameProblem}
      onText={(name) => face.edit({ name })}
    />
    <TextBox
      label="介绍（可选）"
      hint="请输入人脸介绍"
      lines={3}
      value={face.form.description}
      onText={(description) => face.edit({ description })}
    />
    <TagsField
      tags={face.form.tags}
      typed={face.form.newTag}
      limit={LONGEST_TAG}
      onText={(newTag) => face.edit({ newTag })}
      onAdd={() => face.addTag()}
      onRemove={(tag) => face.removeTag(tag)}
    />
    <Offer face={face} />
  </FormSection>
));

/**
 * Switching to private only hides the price. The typed text stays in the form and is back when the
 * switch is turned on again.
 */
const Offer = observer(({ face }: Part) => {
  const { isPublic, price } = face.form;
  return (
    <>
      <label className={styles.offer}>
        <span>
          公开设置
          <small>{isPublic ? "公开模式：其他用户可以购买使用" : "私人模式：仅自己可用"}</small>
        </span>
        <Switch checked={isPublic} onChange={(checked) => face.edit({ isPublic: checked })} />
      </label>
      {isPublic && (
        <TextField
          label="价格（元）"
          hint="请输入价格，例如：299.99 或 0（免费）"
          inputMode="decimal"
          aria-required
          value={price}
          error={priceProblem(face.form)}
          onText={(text) => face.edit({ price: text })}
        />
      )}
    </>
  );
});
