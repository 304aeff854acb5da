import { observer } from "mobx-react-lite";
import type { FormEvent } from "react";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { TextField } from "../../../ui/form/TextField";
import { Icon } from "../../../ui/Icon";
import { Switch } from "../../../ui/Switch";
import type { FaceController } from "./FaceController";
import styles from "./FaceDetailsForm.module.css";
import { priceProblem } from "./faceForm";

interface Part {
  face: FaceController;
}

/** All about a face but its pictures. */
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
    <Tags face={face} />
    <Offer face={face} />
  </FormSection>
));

const Tags = observer(({ face }: Part) => {
  const { tags, newTag } = face.form;

  function add(event: FormEvent) {
    event.preventDefault();
    face.addTag();
  }

  return (
    <form className={styles.tags} onSubmit={add}>
      <TextField
        label="标签（可选）"
        hint="输入标签后按回车添加"
        enterKeyHint="done"
        value={newTag}
        onText={(text) => face.edit({ newTag: text })}
      >
        <button type="submit" className={styles.add} aria-label="添加标签">
          <Icon name="add" size={20} />
        </button>
      </TextField>
      {tags.length > 0 && (
        <ul>
          {tags.map((tag) => (
            <li key={tag}>
              <span>{tag}</span>
              <button
                type="button"
                aria-label={`删除标签${tag}`}
                onClick={() => face.removeTag(tag)}
              >
                <Icon name="clear" size={16} />
              </button>
            </li>
          ))}
        </ul>
      )}
    </form>
  );
});

const Offer = observer(({ face }: Part) => {
  const { isPublic, price } = face.form;
  return (
    <>
      <label className={styles.offer}>
        <span>
          公开设置
          <small>{isPublic ? "公开模式：其他用户可以购买使用" : "私人模式：仅自己可用"}</small>
        </span>
        <Switch checked={isPublic} onChange={(checked) => face.setPublic(checked)} />
      </label>
      {isPublic && (
        <TextField
          label="价格（元）"
          hint="请输入价格，例如：299.99 或 0（免费）"
          inputMode="decimal"
          value={price}
          error={priceProblem(face.form)}
          onText={(text) => face.edit({ price: text })}
        />
      )}
    </>
  );
});
