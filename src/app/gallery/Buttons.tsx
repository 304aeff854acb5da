/*
 * Shows the buttons and choice controls of the app as specimens for the gallery, each under the
 * label that is its key. Plain ones are written in place, while those that react to input are
 * components of their own, since they keep their state in hooks.
 */
import { useState } from "react";
import { ChoiceChips } from "../../ui/form/ChoiceChips";
import { GradientButton } from "../../ui/GradientButton";
import { Slider } from "../../ui/Slider";
import { Switch } from "../../ui/Switch";
import type { GalleryGroup } from "./GalleryGroup";

const full = { width: "100%" };

/**
 * The label doubles as the value, so the texts must differ from one another.
 */
const REASONS = ["内容违规", "抄袭侵权", "虚假信息", "人身攻击", "其他"].map((label) => ({
  value: label,
  label,
}));

export const Buttons: GalleryGroup = {
  title: "按钮与选择",
  specimens: {
    主按钮: () => <GradientButton style={full}>开始生成</GradientButton>,
    不可用: () => (
      <GradientButton style={full} disabled>
        立即结算
      </GradientButton>
    ),
    "进行中（点按试试）": BusyButton,
    "圆角，自己的宽度": () => <GradientButton style={{ borderRadius: 24 }}>提交</GradientButton>,
    // The fixed width is too narrow for the text, to show how the button copes.
    过长的文字: () => (
      <GradientButton style={{ width: 180 }}>把这一段很长的文字放进按钮</GradientButton>
    ),
    单选: Reasons,
    开关: Switches,
    滑块: Strength,
  },
};

function BusyButton() {
  const [busy, setBusy] = useState(false);
  function work() {
    setBusy(true);
    // Stands in for a request, so the busy state can be watched for two seconds.
    setTimeout(() => setBusy(false), 2000);
  }
  return (
    <GradientButton style={full} busy={busy} onClick={work}>
      登录
    </GradientButton>
  );
}

function Reasons() {
  // Undefined at first, so the chips start with none chosen.
  const [reason, setReason] = useState<string>();
  return <ChoiceChips label="举报原因" options={REASONS} value={reason} onChange={setReason} />;
}

function Switches() {
  // One state drives two switches in opposite ways, so each tap shows both positions.
  const [checked, setChecked] = useState(true);
  return (
    <div style={{ display: "flex", gap: 16 }}>
      <Switch label="点赞通知" checked={checked} onChange={setChecked} />
      <Switch label="评论通知" checked={!checked} onChange={(on) => setChecked(!on)} />
      <Switch label="不可用" checked disabled onChange={setChecked} />
    </div>
  );
}

function Strength() {
  const [strength, setStrength] = useState(0.6);
  // Rounding hides the remains of floating-point steps: 0.30000000000000004 shows as 30%.
  const percent = `${Math.round(strength * 100)}%`;
  return (
    <>
      风格强度 {percent}
      <Slider
        label="风格强度"
        min={0.1}
        max={1}
        step={0.1}
        value={strength}
        valueText={percent}
        onChange={setStrength}
      />
    </>
  );
}
