import type { Fields } from "../Fields";
import { Refusal } from "../Refusal";

/** The eleven digits of a mainland mobile number, with or without the country code in front. */
export function parsePhone(text: string): string | undefined {
  return /^(?:\+?86)?(1[3-9]\d{9})$/.exec(text.replaceAll(/[\s-]/g, ""))?.[1];
}

export function readPhone(fields: Fields): string {
  const phone = parsePhone(fields.optionalText("phone", 64) ?? "");
  if (!phone) throw new Refusal(422, "手机号格式不正确");
  return phone;
}
