/*
 * Defines the tiers on offer with their prices, features and benefits, plus the table that
 * compares them. The data is constant and typed so that a paid tier must have an offer for each
 * billing period, while the free one has none. `tierOf` leads from an id, as the membership
 * service and the controller hold it, to the full entry in `TIERS`.
 */
import type { BillingPeriod, PaidTier } from "../../api/orders";
import type { IconName } from "../../ui/Icon";
import enterpriseEmblem from "./assets/enterprise.svg";
import freeEmblem from "./assets/free.svg";
import proEmblem from "./assets/pro.svg";

interface Offer {
  /** In yuan. */
  readonly price: number;
  /**
   * Written by hand and shown as it stands; nothing derives it from the prices. For pro, a quarter
   * costs 268 against 3 × 99 = 297 by the month, which is about 10% less. A price change therefore
   * calls for a new text here.
   */
  readonly saving?: string;
}

export interface Benefit {
  readonly icon: IconName;
  readonly value: string;
  readonly label: string;
}

interface TierBase {
  readonly name: string;
  readonly nameEn: string;
  readonly emblem: string;
  readonly features: readonly string[];
  /** Benefits about generating pictures and videos come first. */
  readonly benefits: readonly Benefit[];
}

export interface FreeTier extends TierBase {
  readonly id: "free";
}

export interface SoldTier extends TierBase {
  readonly id: PaidTier;
  readonly badge?: string;
  readonly offers: Readonly<Record<BillingPeriod, Offer>>;
}

/**
 * The `id` tells the two apart. After a check against "free", TypeScript knows that `offers` and
 * `badge` exist.
 */
export type Tier = FreeTier | SoldTier;

/**
 * The order of the keys is the order of the buttons in `PeriodSelector`, and the values also end
 * the title of a purchase, as in "专业版 年付".
 */
export const PERIODS = { month: "月付", quarter: "季付", year: "年付" } as const;

/**
 * The label may be left out where the value says it all, as in "带水印"; it is then an empty string,
 * not undefined.
 */
const benefit = (icon: IconName, value: string, label = ""): Benefit => ({ icon, value, label });

const free: FreeTier = {
  id: "free",
  name: "免费版",
  nameEn: "Free",
  emblem: freeEmblem,
  features: [
    "每月 10 次图片生成",
    "每月 3 次视频生成 (5秒)",
    "最多 2 个项目",
    "最多 5 个人脸",
    "720p 标准画质",
    "视频带水印",
  ],
  benefits: [
    benefit("picture", "每月10次", "图片生成"),
    benefit("film", "每月3次", "视频生成"),
    benefit("folder", "最多2个", "项目"),
    benefit("smile", "最多5个", "人脸"),
    benefit("sharp", "720p", "标准画质"),
    benefit("drop", "带水印"),
  ],
};

const pro: SoldTier = {
  id: "pro",
  name: "专业版",
  nameEn: "Pro",
  emblem: proEmblem,
  badge: "推荐",
  offers: {
    month: { price: 99 },
    quarter: { price: 268, saving: "节省10%" },
    year: { price: 999, saving: "节省17%" },
  },
  features: [
    "每月 200 次图片生成",
    "每月 50 次视频生成 (30秒)",
    "无限项目",
    "最多 50 个人脸",
    "1080p 高清画质",
    "去除水印",
    "50GB 云存储",
    "优先处理队列",
    "市场发布权限",
  ],
  benefits: [
    benefit("picture", "每月200次", "图片生成"),
    benefit("film", "每月50次", "视频生成"),
    benefit("folder", "无限", "项目"),
    benefit("smile", "50个人脸"),
    benefit("sharp", "1080p", "高清画质"),
    benefit("drop", "去水印"),
    benefit("cloud", "50GB", "云存储"),
    benefit("bolt", "优先", "处理"),
  ],
};

const enterprise: SoldTier = {
  id: "enterprise",
  name: "企业版",
  nameEn: "Enterprise",
  emblem: enterpriseEmblem,
  offers: {
    month: { price: 499 },
    quarter: { price: 1398, saving: "节省7%" },
    year: { price: 4999, saving: "节省17%" },
  },
  features: [
    "无限 AI 生成",
    "视频最长 10 分钟",
    "10 个团队成员",
    "无限人脸",
    "4K 超高清",
    "自定义水印",
    "500GB 云存储",
    "API 接口",
    "商业授权",
    "专属客服",
  ],
  benefits: [
    benefit("picture", "无限", "图片生成"),
    benefit("film", "无限", "视频生成"),
    benefit("person", "10个", "团队成员"),
    benefit("smile", "无限", "人脸"),
    benefit("sharp", "4K", "超高清"),
    benefit("drop", "自定义", "水印"),
    benefit("cloud", "500GB", "云存储"),
    benefit("support", "专属", "客服"),
  ],
};

/**
 * The order sets that of the cards and must match the value columns of `COMPARISON`.
 */
export const TIERS: readonly Tier[] = [free, pro, enterprise];

/** One feature in each row, with its value for each tier in the order of `TIERS`. */
export const COMPARISON = [
  ["图片生成", "10次/月", "200次/月", "无限"],
  ["视频生成", "3次/月", "50次/月", "无限"],
  ["视频时长", "5秒", "30秒", "10分钟"],
  ["画质", "720p", "1080p", "4K"],
  ["水印", "✓", "✗", "✗"],
  ["云存储", "1GB", "50GB", "500GB"],
  ["团队协作", "✗", "✗", "✓"],
] as const;

/**
 * Returns the very object in `TIERS`, not a copy; `TierSelector` relies on this when it compares
 * tiers with `===`. The `!` holds as long as each possible id has an entry there.
 */
export const tierOf = (id: Tier["id"]): Tier => TIERS.find((tier) => tier.id === id)!;
