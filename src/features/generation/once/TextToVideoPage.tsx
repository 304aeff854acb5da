import { shapeOf } from "../../../generation/GenerationOrder";
import { readRecipe } from "../../../generation/recipe";
import { isRecord } from "../../../kernel/RecordReader";
import { ImagePickerWidget } from "../../../generation/references/ImagePickerWidget";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { ChoiceChips } from "../../../ui/form/ChoiceChips";
import { FormPage } from "../../../ui/form/FormPage";
import { FormSection } from "../../../ui/form/FormSection";
import { TextBox } from "../../../ui/form/TextBox";
import { GradientButton } from "../../../ui/GradientButton";
import { openOneShot } from "./openOneShot";
import { RECOMMENDATIONS } from "./recommendations";
import { keepPicture, useKeptEntries } from "./useKeptEntries";
import { LARGEST_UPLOAD_MB } from "../../../upload/uploadLimits";

const DURATIONS = Array.from({ length: 11 }, (_, index) => index + 2).map((value) => ({
  value,
  label: `${value}秒`,
}));
const RESOLUTIONS = ["480p", "720p", "1080p"].map((value) => ({ value, label: value }));
const RATIOS = [
  { value: "16:9", label: "16:9 (横屏)" },
  { value: "9:16", label: "9:16 (竖屏)" },
  { value: "1:1", label: "1:1 (正方形)" },
  { value: "4:3", label: "4:3 (经典)" },
  { value: "3:4", label: "3:4 (竖屏)" },
];

const LONGEST_PROMPT = 500;

/** The last choice, as long as the app is open. */
let lastSettings = { duration: 10, resolution: "720p", ratio: "3:4" };

interface Entries {
  readonly pictures: readonly (string | undefined)[];
  readonly prompt: string;
  readonly settings: typeof lastSettings;
}

interface Props {
  kept?: Entries;
  initialPrompt?: unknown;
  /** What an earlier video was made with. */
  initialParams?: unknown;
}

/** A video from a few words, with everything on one page. */
export function TextToVideoPage({ kept, initialPrompt, initialParams }: Props) {
  const [entries, edit] = useKeptEntries(() => kept ?? firstEntries(initialPrompt, initialParams));
  const { prompt, settings } = entries;
  const [picture] = entries.pictures;

  function choose(changes: Partial<typeof settings>) {
    lastSettings = { ...settings, ...changes };
    edit({ settings: lastSettings });
  }

  function generate() {
    const description = prompt.trim();
    if (!description) return CustomSnackBar.showCenterToast("请输入创意描述");
    openOneShot({
      order: { kind: "video", order: { prompt: description, ...settings } },
      pictures: picture ? [picture] : [],
      prompt: description,
      recipe: { prompt: description, ...settings },
      generationType: "text_to_video",
    });
  }

  return (
    <FormPage
      title="文字成片"
      isWarm
      footer={<GradientButton onClick={generate}>生成</GradientButton>}
    >
      <FormSection title="创意描述">
        <TextBox
          hint="请输入您想要生成的视频内容描述..."
          lines={4}
          longest={LONGEST_PROMPT}
          value={prompt}
          onText={(text) => edit({ prompt: text })}
        />
        <ChoiceChips
          label="推荐"
          options={RECOMMENDATIONS}
          value={undefined}
          onChange={(full) => {
            edit({ prompt: full });
            CustomSnackBar.showCenterToast("已填充完整提示词");
          }}
        />
      </FormSection>
      <ImagePickerWidget
        {...(picture && { currentImage: picture })}
        title="添加参考图片"
        subtitle={`不上传也可直接生成，支持最大${LARGEST_UPLOAD_MB.reference}MB的JPG/PNG`}
        height={150}
        onImageSelected={async (file) => edit({ pictures: [await keepPicture(file)] })}
        onRemove={() => edit({ pictures: [] })}
      />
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
    </FormPage>
  );
}

function firstEntries(initialPrompt: unknown, initialParams: unknown): Entries {
  const former = settingsIn(initialParams);
  return {
    pictures: [],
    prompt: former?.prompt || String(initialPrompt ?? ""),
    settings: { ...lastSettings, ...former?.settings },
  };
}

/** Only what can be chosen here. */
function settingsIn(params: unknown) {
  if (!isRecord(params)) return undefined;
  const { prompt = "", duration, resolution, ratio } = readRecipe(params).settings;
  const settings = {
    duration: offered(DURATIONS, duration),
    resolution: offered(RESOLUTIONS, resolution?.toLowerCase()),
    ratio: offered(RATIOS, shapeOf(ratio)),
  };
  const known = Object.entries(settings).filter(([, value]) => value !== undefined);
  return { prompt, settings: Object.fromEntries(known) as Partial<typeof lastSettings> };
}

const offered = <Value,>(options: readonly { value: Value }[], value: Value | undefined) =>
  options.find((option) => option.value === value)?.value;
