/*
 * Reduces a phone number to its eleven digits, so that different spellings of one number give the
 * same string. A missing or ill-formed number is refused with 422.
 */
import type { Fields } from "../Fields";
import { Refusal } from "../Refusal";

const MAINLAND_MOBILE = /^(?:\+?86)?(1(?:3\d|4[5-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8})$/;

/** The eleven digits of a mainland mobile number: "+86 138-0013-8000" gives "13800138000". */
export function parsePhone(text: string): string | undefined {
  return MAINLAND_MOBILE.exec(text.replaceAll(/[\s-]/g, ""))?.[1];
}

export function readPhone(fields: Fields): string {
  const phone = parsePhone(fields.optionalText("phone", 64) ?? "");
  if (!phone) throw new Refusal(422, "手机号格式不正确");
  return phone;
}
