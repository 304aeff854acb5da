/*
 * Edits the tags and the price of an offer. The tag being typed lives in the form as newTag, apart
 * from the finished tags, so it is kept with the unsent form and publishing can still add it. The
 * price stays text until it is sent, which lets the input hold half-typed numbers.
 */
import { observer } from "mobx-react-lite";
import { FormSection } from "../../ui/form/FormSection";
import { TagsField } from "../../ui/form/TagsField";
import { TextField } from "../../ui/form/TextField";
import type { OfferController } from "./OfferController";
import { LONGEST_TAG, type OfferForm } from "./offerRules";
import styles from "./TagsAndPrice.module.css";

interface Props {
  offer: OfferController;
  form: OfferForm;
}

/**
 * An observer because it reads offer.mistakes itself, which can change while the form stays the
 * same.
 */
export const TagsAndPrice = observer(({ offer, form }: Props) => (
  <FormSection title="标签和价格">
    <TagsField
      tags={form.tags}
      typed={form.newTag}
      limit={LONGEST_TAG}
      onText={(newTag) => offer.edit({ newTag })}
      onAdd={() => offer.addTag()}
      onRemove={(tag) => offer.removeTag(tag)}
    />
    <div>
      <TextField
        label="价格（元）"
        hint="0表示免费，其他请输入正数"
        inputMode="decimal"
        autoComplete="off"
        aria-required
        value={form.price}
        error={offer.mistakes.price}
        onText={(price) => offer.edit({ price })}
      />
      <p className={styles.note}>提示：设置为0元将免费公开，允许用户免费下载</p>
    </div>
  </FormSection>
));
