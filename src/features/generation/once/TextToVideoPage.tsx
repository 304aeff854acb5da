/*
 * Makes a video from a description and an optional picture, and can open with content given by
 * another page. Entries live in the `OneShotForm`, while the last chosen video settings are also
 * kept at module level, so that the next new form starts with them. `firstEntries` turns the given
 * values into the first entries, `choose` updates both places, and `generate` passes the result to
 * `openOneShot`.
 */
import { observer } from "mobx-react-lite";
import { isRecord } from "../../../kernel/RecordReader";
import type { Remembered } from "../../../generation/FormMemory";
import { ImagePickerWidget } from "../../../generation/references/ImagePickerWidget";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ChoiceChips } from "../../../ui/form/ChoiceChips";
import { FormPage } from "../../../ui/form/FormPage";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { firstCharacters } from "../../../ui/format/firstCharacters";
import { GradientButton } from "../../../ui/GradientButton";
import { AdvancedParams } from "./AdvancedParams";
import { openOneShot } from "./openOneShot";
import { RECOMMENDATIONS } from "./recommendations";
import { keepPicture } from "./keepPicture";
import { useOneShotForm } from "./useOneShotForm";
import { LARGEST_UPLOAD_MB } from "../../../upload/uploadLimits";
import { DURATIONS, RATIOS, readPrefill, RESOLUTIONS, type VideoSettings } from "./videoSettings";

/**
 * Limits typing in the text box and cuts a prompt that comes from outside.
 */
const LONGEST_PROMPT = 500;

/**
 * Outlives the page but not a reload of the app. `choose` and `firstEntries` both write to it.
 */
let lastSettings: VideoSettings = { duration: 10, resolution: "720p", ratio: "3:4" };

interface Entries {
  readonly pictures: readonly (string | undefined)[];
  readonly prompt: string;
  readonly settings: VideoSettings;
  /**
   * Missing means closed.
   */
  readonly showsAdvanced?: boolean;
}

/**
 * The three values are `unknown` because their form isn't relied on; `firstEntries` checks or
 * converts them.
 */
interface Props extends Remembered<Entries> {
  initialPrompt?: unknown;
  initialParams?: unknown;
  openAdvanced?: unknown;
}

export const TextToVideoPage = observer((props: Props) => {
  // Only a form opened without given content is stored under a name. One with a prompt or
  // parameters gets undefined, so it doesn't mix with the user's unsent draft.
  const isPlain = !props.initialPrompt && !props.initialParams;
  const form = useOneShotForm(isPlain ? "text-to-video" : undefined, props, () =>
    firstEntries(props),
  );
  const { entries, edit } = form;
  const { prompt, settings, showsAdvanced = false } = entries;
  const [picture] = entries.pictures;

  // Builds on this form's settings, not on `lastSettings`, since a remembered form may differ from
  // the last choice. With 10, "720p" and "3:4", choosing "16:9" changes the ratio alone and stores
  // all three in both places.
  function choose(changes: Partial<VideoSettings>) {
    lastSettings = { ...settings, ...changes };
    edit({ settings: lastSettings });
  }

  const choosePicture = (file: File) => keepPicture(file, (path) => edit({ pictures: [path] }));

  // The trimmed description goes unchanged into the job, the recipe and `prompt`, with no fixed
  // beginning added. The picture travels apart from the job, as a list of one or none.
  function generate() {
    const description = prompt.trim();
    if (!description) return CustomSnackBar.showCenterToast("请输入创意描述");
    openOneShot(form, {
      job: { kind: "video", job: { prompt: description, ...settings } },
      pictures: picture ? [picture] : [],
      prompt: description,
      recipe: { prompt: description, ...settings },
      generationType: "text_to_video",
    });
  }

  return (
    <FormPage title="视频生成" footer={<GradientButton onClick={generate}>生成</GradientButton>}>
      <FormSection title="创意描述">
        <TextBox
          hint="请输入您想要生成的视频内容描述..."
          lines={4}
          limit={LONGEST_PROMPT}
          value={prompt}
          onText={(text) => edit({ prompt: text })}
        />
      </FormSection>
      <ImagePickerWidget
        currentImage={picture}
        title="添加参考图片"
        subtitle={`不上传也可直接生成，支持最大${LARGEST_UPLOAD_MB.reference}MB的JPG/PNG`}
        height={150}
        onImageSelected={(file) => void choosePicture(file)}
        onRemove={() => edit({ pictures: [] })}
      />
      <FormSection title="推荐">
        <ChoiceChips
          label="推荐"
          options={RECOMMENDATIONS}
          value={undefined}
          onChange={(full) => {
            // Replaces whatever was typed. The chips get undefined as their value, so a
            // recommendation acts as a button and isn't shown as selected.
            edit({ prompt: full });
            CustomSnackBar.showCenterToast("已填充完整提示词");
          }}
        />
      </FormSection>
      <AdvancedParams isOpen={showsAdvanced} onToggle={(isOpen) => edit({ showsAdvanced: isOpen })}>
        <FormSection title="视频时长" aside={`${settings.duration} 秒`}>
          <ChoiceChips
            label="视频时长"
            options={DURATIONS}
            value={settings.duration}
            onChange={(duration) => choose({ duration })}
          />
        </FormSection>
        <FormSection title="视频分辨率" aside={settings.resolution}>
          <ChoiceChips
            label="视频分辨率"
            options={RESOLUTIONS}
            value={settings.resolution}
            onChange={(resolution) => choose({ resolution })}
          />
        </FormSection>
        <FormSection title="视频宽高比" aside={settings.ratio}>
          <ChoiceChips
            label="视频宽高比"
            options={RATIOS}
            value={settings.ratio}
            onChange={(ratio) => choose({ ratio })}
          />
        </FormSection>
      </AdvancedParams>
    </FormPage>
  );
});

/**
 * Combines the given values with the last settings. A prompt read from the parameters comes before
 * `initialPrompt`, which is used only if that one is undefined.
 */
function firstEntries({ initialPrompt, initialParams, openAdvanced }: Props): Entries {
  // An empty record counts as no parameters, so it doesn't open the advanced card by itself.
  const hasParams = isRecord(initialParams) && Object.keys(initialParams).length > 0;
  // `String` turns a prompt of another type into text, and `?? ""` keeps null or undefined from
  // becoming the words "null" or "undefined".
  const { prompt = String(initialPrompt ?? ""), settings } = readPrefill(
    initialParams,
    lastSettings,
  );
  // Settings that came with the page thereby become the starting point of later forms too.
  lastSettings = settings;
  // The card opens when parameters were given, so the user sees what was filled in. `openAdvanced`
  // must be exactly `true`; the text "true" doesn't open it.
  return {
    pictures: [],
    prompt: firstCharacters(prompt, LONGEST_PROMPT),
    settings,
    showsAdvanced: hasParams || openAdvanced === true,
  };
}
