/*
 * Makes pictures from a style description, with or without a reference picture. Each control
 * writes to the `OneShotForm` through `edit` and is redrawn from its entries, so the page has no
 * state of its own. `generate` looks up the pixel size, puts a fixed beginning before the
 * description and passes everything to `openOneShot`. The presence of a picture decides which
 * beginning is used and whether the strength counts.
 */
import { observer } from "mobx-react-lite";
import type { Remembered } from "../../../generation/FormMemory";
import { PROMPT_BEGINNINGS } from "../../../generation/recipe";
import { ImagePickerWidget } from "../../../generation/references/ImagePickerWidget";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ChoiceChips } from "../../../ui/form/ChoiceChips";
import { FormPage } from "../../../ui/form/FormPage";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { GradientButton } from "../../../ui/GradientButton";
import { Slider } from "../../../ui/Slider";
import { AdvancedParams } from "./AdvancedParams";
import { openOneShot } from "./openOneShot";
import { keepPicture } from "./keepPicture";
import { useOneShotForm } from "./useOneShotForm";
import { LARGEST_UPLOAD_MB } from "../../../upload/uploadLimits";

/**
 * Width and height must fit the ratio in `value`: 1728 / 2304 is 3 / 4, and 2560 / 1440 is 16 / 9.
 * `as const` keeps the values as literals, from which the type of `ratio` below is drawn.
 */
const SIZES = [
  { value: "1:1", name: "1:1 正方形", width: 2048, height: 2048 },
  { value: "3:4", name: "3:4 竖版", width: 1728, height: 2304 },
  { value: "16:9", name: "16:9 宽屏", width: 2560, height: 1440 },
  { value: "9:16", name: "9:16 竖屏", width: 1440, height: 2560 },
] as const;

/**
 * Built once on loading, because the labels don't depend on the form.
 */
const SIZE_CHOICES = SIZES.map(({ value, name, width, height }) => ({
  value,
  label: (
    <span>
      {name}
      <small>{`${width}×${height}`}</small>
    </span>
  ),
}));

const LONGEST_STYLE = 1000;

interface Entries {
  readonly pictures: readonly (string | undefined)[];
  readonly style: string;
  readonly ratio: (typeof SIZES)[number]["value"];
  readonly count: number;
  /**
   * From 0.1 to 1, shown as a percentage. Rounding hides floating-point remains, so
   * 0.30000000000000004 reads 30%. The value stays in the entries when the picture is removed and
   * returns with the next one.
   */
  readonly strength: number;
  /**
   * Missing until the user first folds or opens the card, and read as open until then.
   */
  readonly showsAdvanced?: boolean;
}

/**
 * One shared object can serve every new form, because `edit` copies the entries instead of
 * changing them.
 */
const EMPTY: Entries = { pictures: [], style: "", ratio: "1:1", count: 1, strength: 0.8 };

export const ScenePaintingPage = observer((given: Remembered<Entries>) => {
  const form = useOneShotForm("scene-painting", given, () => EMPTY);
  const { entries, edit } = form;
  const { style, ratio, count, strength, showsAdvanced = true } = entries;
  // The form has one place, so only the first item counts; it is undefined for an empty list.
  const [picture] = entries.pictures;

  // The entries change only once `keepPicture` calls back with a path, and the new path takes the
  // place of the old one.
  const choosePicture = (file: File) => keepPicture(file, (path) => edit({ pictures: [path] }));

  function generate() {
    const description = style.trim();
    // Blanks alone don't count as a description, even with a picture chosen.
    if (!description) return CustomSnackBar.showCenterToast("请输入风格描述");
    // `ratio` can only be a value from `SIZES` by its type, which is why the `!` is there.
    const { width, height } = SIZES.find(({ value }) => value === ratio)!;
    // With a picture the "restyle" beginning is used, without one "scene". Only the job gets this
    // longer text; `prompt` and the recipe below keep the user's words.
    const prompt = PROMPT_BEGINNINGS[picture ? "restyle" : "scene"] + description;
    // Spreading an undefined `picture` adds nothing, so a job without a picture has no `strength`
    // field at all.
    openOneShot(form, {
      job: {
        kind: "image",
        job: { prompt, width, height, count, ...(picture && { strength }) },
      },
      pictures: picture ? [picture] : [],
      prompt: description,
      recipe: { prompt: description, ratio, num_outputs: count },
      generationType: "scene_painting",
    });
  }

  return (
    <FormPage
      title="图片生成"
      isWarm
      footer={<GradientButton onClick={generate}>生成</GradientButton>}
    >
      <FormSection title="上传图片（可选）">
        <ImagePickerWidget
          currentImage={picture}
          title="添加参考图片"
          subtitle={`不上传也可直接生成，支持最大${LARGEST_UPLOAD_MB.reference}MB的JPG/PNG`}
          onImageSelected={(file) => void choosePicture(file)}
          onRemove={() => edit({ pictures: [] })}
        />
      </FormSection>
      <FormSection title="风格描述">
        <TextBox
          hint="请输入风格描述，如：古风、水彩、油画、卡通等..."
          lines={4}
          limit={LONGEST_STYLE}
          value={style}
          onText={(text) => edit({ style: text })}
        />
      </FormSection>
      <AdvancedParams isOpen={showsAdvanced} onToggle={(isOpen) => edit({ showsAdvanced: isOpen })}>
        <FormSection title="图片尺寸">
          <ChoiceChips
            label="图片尺寸"
            options={SIZE_CHOICES}
            value={ratio}
            onChange={(value) => edit({ ratio: value })}
          />
        </FormSection>
        <FormSection title="生成数量" aside={`${count}张`}>
          <Slider
            label="生成数量"
            min={1}
            max={4}
            value={count}
            onChange={(value) => edit({ count: value })}
          />
        </FormSection>
        {picture && (
          <FormSection title="风格强度" aside={`${Math.round(strength * 100)}%`}>
            <Slider
              label="风格强度"
              min={0.1}
              max={1}
              step={0.1}
              value={strength}
              valueText={`${Math.round(strength * 100)}%`}
              onChange={(value) => edit({ strength: value })}
            />
            <small>数值越大，生成的图片越贴近风格描述；数值越小，越贴近原图</small>
          </FormSection>
        )}
      </AdvancedParams>
    </FormPage>
  );
});
