import { observer } from "mobx-react-lite";
import type { FormEvent } from "react";
import type { OfferForm } from "../../scripts/offerPage";
import { FormSection } from "../../ui/form/FormSection";
import { TextField } from "../../ui/form/TextField";
import { Icon } from "../../ui/Icon";
import type { OfferController } from "./OfferController";
import { LONGEST_TAG } from "./offerRules";
import styles from "./TagsAndPrice.module.css";

interface Props {
  offer: OfferController;
  form: OfferForm;
}

export const TagsAndPrice = observer(({ offer, form }: Props) => (
  <FormSection title="标签和价格">
    <Tags offer={offer} form={form} />
    <div>
      <TextField
        label="价格（元）"
        hint="0表示免费，其他请输入正数"
        inputMode="decimal"
        autoComplete="off"
        value={form.price}
        error={offer.mistakes.price}
        onText={(price) => offer.edit({ price })}
      />
      <p className={styles.note}>提示：设置为0元将免费公开，允许用户免费下载</p>
    </div>
  </FormSection>
));

const Tags = observer(({ offer, form }: Props) => {
  function add(event: FormEvent) {
    event.preventDefault();
    offer.addTag();
  }

  return (
    <form onSubmit={add}>
      <TextField
        label="标签（可选）"
        hint="输入标签后按回车添加"
        enterKeyHint="done"
        autoComplete="off"
        maxLength={LONGEST_TAG}
        value={offer.newTag}
        onText={(text) => offer.setNewTag(text)}
      >
        <button type="submit" className={styles.add} aria-label="添加标签">
          <Icon name="add" size={20} />
        </button>
      </TextField>
      {form.tags.length > 0 && (
        <ul className={styles.tags}>
          {form.tags.map((tag) => (
            <li key={tag}>
              <span>{tag}</span>
              <button
                type="button"
                aria-label={`删除标签 ${tag}`}
                onClick={() => offer.removeTag(tag)}
              >
                <Icon name="close" size={14} />
              </button>
            </li>
          ))}
        </ul>
      )}
    </form>
  );
});
