import { Backend } from "../Backend";
import type { Face } from "../market/Face";
import type { MarketScript } from "../market/MarketScript";
import { residentNamed } from "./people";

const DAY_MS = 24 * 60 * 60_000;

const PURCHASES: readonly [daysAgo: number, buyer: string, ...wares: string[]][] = [
  [44, "阿禾", "合租守则第七条", "长安茶楼"],
  [41, "何以秋", "长安茶楼", "匿名快递"],
  [38, "清晨六点半", "长河镖局", "裴照"],
  [33, "陈屿", "最后一班星际公交"],
  [31, "夜航船长", "小铃", "最后一班星际公交"],
  [27, "迟到书店", "失物招领处的雨伞", "别数楼梯", "匿名快递"],
  [24, "江南的阿远", "贺长风", "长河镖局"],
  [20, "川西拾光", "长河镖局", "贺长风", "柳三娘"],
  [18, "橘子汽水", "唐豆", "柳三娘", "小铃"],
  [17, "苏小满", "我爸是群主", "柳三娘"],
  [15, "木木手作", "我爸是群主", "林小鹿", "唐豆"],
  [14, "周一鸣", "电梯停在四楼", "夜刃"],
  [13, "七分糖", "弥音", "小铃", "唐豆"],
  [12, "云朵收集员", "夜刃", "守城第九日", "小铃"],
  [11, "小鹿慢慢走", "宋野", "弥音", "我爸是群主"],
  [10, "顾小北", "夜刃", "唐豆", "拳馆关门之前"],
  [9, "一只江湖猫", "守城第九日", "柳三娘"],
  [8, "阮青禾", "周念", "顾言", "月球快递员"],
  [7, "许知夏", "月球快递员"],
  [6, "豆沙包", "御膳房的假账", "柳三娘", "周念"],
  [5, "林晚晴", "御膳房的假账", "柳三娘"],
  [4, "布丁不是狗", "周念", "阿蘅", "御膳房的假账"],
  [3, "赵奶奶的院子", "阿蘅", "午夜照相馆"],
  [2, "半亩茶田", "星野", "御膳房的假账"],
  [1, "阿川骑行记", "沈云舟", "星野"],
];

export function addSamplePurchases({ store, clock }: Backend): void {
  const wares = new Map<string, Face | MarketScript>([
    ...store
      .collection<Face>("faces")
      .all()
      .map((face) => [face.name, face] as const),
    ...store
      .collection<MarketScript>("market_scripts")
      .all()
      .map((script) => [script.title, script] as const),
  ]);
  for (const [daysAgo, name, ...titles] of PURCHASES) {
    const { accounts, orders, shop } = new Backend(store, () => clock() - daysAgo * DAY_MS);
    const buyer = accounts.get(residentNamed(name).id);
    for (const title of titles) {
      const ware = wares.get(title);
      if (!ware || !buyer) throw new Error(`${name} can't buy ${title}`);
      const { id, yuan } = shop.buy(buyer, ware, title, {
        method: "alipay",
        checkoutId: undefined,
      });
      if (yuan > 0) orders.pay(id);
    }
  }
}
