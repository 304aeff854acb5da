/*
 * Shows the basic part of the offer form: cover, title, genre and description. The fields keep no
 * values of their own here: each change goes to offer.edit, which replaces the form, and the new
 * form comes back as a prop. Mistakes stay empty until the person first tries to publish, and from
 * then on follow the typing. The cover is only displayed.
 */
import { observer } from "mobx-react-lite";
import { MARKET_GENRES } from "../../api/scriptMarket";
import { ImageViewer } from "../../media/ImageViewer";
import { partOfScreen } from "../../media/ShownSize";
import { FormSection } from "../../ui/form/FormSection";
import { SelectField } from "../../ui/form/SelectField";
import { TextBox } from "../../ui/form/TextBox";
import { TextField } from "../../ui/form/TextField";
import { Icon } from "../../ui/Icon";
import styles from "./Details.module.css";
import type { OfferController } from "./OfferController";
import { LONGEST_DESCRIPTION, type OfferForm } from "./offerRules";

interface Props {
  offer: OfferController;
  /**
   * Passed beside the offer, whose own form may be undefined; the page draws this section only
   * once the form is there.
   */
  form: OfferForm;
  coverUrl: string | undefined;
}

export const Details = observer(({ offer, form, coverUrl }: Props) => {
  // Reading the mistakes here makes the observer draw again when they change.
  const { title, genre, description } = offer.mistakes;
  return (
    <FormSection title="基本信息">
      <Cover url={coverUrl} />
      <TextField
        label="剧本标题 *"
        hint="请输入剧本标题"
        value={form.title}
        error={title}
        onText={(text) => offer.edit({ title: text })}
      />
      <SelectField
        label="剧本题材 *"
        hint="请选择剧本题材"
        options={MARKET_GENRES}
        value={form.genre}
        error={genre}
        onChange={(choice) => offer.edit({ genre: choice })}
      />
      <TextBox
        label="剧本简介 *"
        hint="请输入剧本简介，让更多人了解你的作品"
        lines={5}
        longest={LONGEST_DESCRIPTION}
        value={form.description}
        error={description}
        onText={(text) => offer.edit({ description: text })}
      />
    </FormSection>
  );
});

/** The cover can only be changed on the page where the script is written. */
function Cover({ url }: { url: string | undefined }) {
  // Serves both a script without a cover and a cover that fails to load.
  const nothing = (
    <span className={styles.nothing}>
      <Icon name="picture" size={36} />
      <strong>暂无封面图片</strong>
      请先在剧本创作中生成封面图片
    </span>
  );
  // The label, the picture and the caption all depend on url and have to agree about whether there
  // is a cover.
  return (
    <div>
      <p className={styles.label}>
        封面图片
        <small data-missing={!url}>{url ? "(自动使用剧本封面)" : "(未生成封面)"}</small>
      </p>
      <div className={styles.cover}>
        {url ? (
          <ImageViewer
            enableFullscreen
            source={url}
            shown={partOfScreen(1)}
            alt="剧本封面"
            errorView={nothing}
          />
        ) : (
          nothing
        )}
      </div>
      <p className={styles.caption}>
        {url
          ? "将使用剧本创作中生成的封面图片发布到市场（点击封面可查看大图）"
          : "当前剧本还未生成封面，发布到市场将不显示封面图片"}
      </p>
    </div>
  );
}
