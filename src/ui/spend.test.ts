/*
 * Checks when `spend` calls its deed, and with which key, against a real `Loaded` and
 * `RequestKey`. Before each test, a new price gets an observer, since `spend` counts only an
 * observed price as shown. The tests then call `tap` and look at the calls of `deed`. `tap` reads
 * the shared `price` and `key` when it is called, so a test can replace `price` or take its
 * observer away.
 */
import { autorun } from "mobx";
import { beforeEach, expect, it, onTestFinished, vi } from "vitest";
import { ApiError, NetworkError } from "../api/ApiError";
import { Loaded } from "../kernel/Loaded";
import { RequestKey } from "../kernel/RequestKey";
import { tapGuard } from "../kernel/TapGuard";
import { CustomSnackBar } from "./CustomSnackBar";
import { spend } from "./spend";
import { priceAmong } from "./priceAmong";

const fetchPrice = vi.fn<() => Promise<number>>();
const deed = vi.fn(async (once: string) => once);
let price: Loaded<number | undefined>;
let key: RequestKey;
let leave: () => void;

beforeEach(() => {
  vi.resetAllMocks();
  deed.mockImplementation(async (once) => once);
  vi.spyOn(CustomSnackBar, "showCenterToast").mockReturnValue();
  vi.spyOn(tapGuard, "noteChange").mockReturnValue();
  // A plain field, which resetting the mocks leaves alone, so a `true` from an earlier test would
  // block every tap.
  tapGuard.isHasty = false;
  fetchPrice.mockResolvedValue(20);
  price = new Loaded(fetchPrice);
  // Observes the price as a view would, so that it counts as shown.
  leave = autorun(() => price.value);
  onTestFinished(leave);
  key = new RequestKey();
});

const tap = () => spend({ price, key }, deed);

it("spends nothing until the user has seen the current price", async () => {
  await tap();
  expect(deed).not.toHaveBeenCalled();
  fetchPrice.mockResolvedValue(30);
  // `spend` reads the seen price, 20, before its refresh brings 30, so this tap only tells the new
  // price. The next one finds 30 both times and pays.
  await tap();
  expect(deed).not.toHaveBeenCalled();
  expect(CustomSnackBar.showCenterToast).toHaveBeenLastCalledWith("现在需要30积分，确认请再点一次");
  await tap();
  expect(deed).toHaveBeenCalledTimes(1);
});

it("spends nothing while nobody can tell the price, nor on the second tap of a double one", async () => {
  await price.refresh();
  fetchPrice.mockRejectedValue(new NetworkError("无法连接"));
  await tap();
  fetchPrice.mockResolvedValue(20);
  tapGuard.isHasty = true;
  // The price is 20 again, so only `isHasty` stops this tap.
  await tap();
  expect(deed).not.toHaveBeenCalled();
});

it("spends nothing on a page that shows no price", async () => {
  const home = new Loaded(async () => ({ cost: 20 }));
  onTestFinished(autorun(() => home.value));
  // The loop assigns the shared `price` that `tap` reads. Observing `home` doesn't make the price
  // derived from it count as shown.
  for (price of [new Loaded(fetchPrice), priceAmong(home, ({ cost }) => cost)])
    for (let taps = 0; taps < 3; taps++) await tap();
  expect(deed).not.toHaveBeenCalled();
});

it("doesn't count a price as seen that came a moment before the tap", async () => {
  await price.refresh();
  // `spend` passes `price.since` itself, which is never less than itself, so the 20 doesn't count
  // as seen although it is still right.
  const isAnswerTo = vi
    .spyOn(tapGuard, "isAnswerTo")
    .mockImplementation((time) => time < price.since);
  await tap();
  expect(deed).not.toHaveBeenCalled();
  isAnswerTo.mockRestore();
  await tap();
  expect(deed).toHaveBeenCalled();
});

it("compares with the newest price when another refresh overtakes its own", async () => {
  fetchPrice.mockResolvedValue(0);
  await price.refresh();
  const answers: ((cost: number) => void)[] = [];
  fetchPrice.mockImplementation(() => new Promise((answer) => answers.push(answer)));
  const tapped = tap();
  void price.refresh();
  // The user saw 0 and both answers are 4, so `spend` could pay only by comparing with the
  // outdated 0.
  answers[0]!(4);
  setTimeout(() => answers[1]!(4));
  await tapped;
  expect(deed).not.toHaveBeenCalled();
});

it("asks for another tap if the price changes during an upload, unless the page was left", async () => {
  await price.refresh();
  const upload = (cost: number) => async () => {
    fetchPrice.mockResolvedValue(cost);
    await price.refresh();
  };
  const tapWith = (prepare: () => Promise<void>) => spend({ price, key, prepare }, deed);
  await tapWith(upload(30));
  expect(CustomSnackBar.showCenterToast).toHaveBeenCalledTimes(1);
  // The tap sees 30 before `leave` runs. The change to 40 stops the deed, and without an observer
  // there is no toast, so the count stays at 1.
  await tapWith(() => {
    leave();
    return upload(40)();
  });
  expect(CustomSnackBar.showCenterToast).toHaveBeenCalledTimes(1);
  expect(deed).not.toHaveBeenCalled();
});

it("pays once for a second tap while the price is still asked for", async () => {
  await price.refresh();
  // Both taps see 20 and neither is hasty, so it is up to `key.use.run` to keep the second from
  // paying.
  await Promise.all([tap(), tap()]);
  expect(deed).toHaveBeenCalledTimes(1);
});

it("doesn't take the second tap of a double tap as agreeing to a new price", async () => {
  await price.refresh();
  fetchPrice.mockResolvedValue(30);
  vi.mocked(tapGuard.noteChange).mockImplementation(() => void (tapGuard.isHasty = true));
  await tap();
  await tap();
  expect(deed).not.toHaveBeenCalled();
});

it("pays once for a double tap on a button that stays", async () => {
  await price.refresh();
  // Here `noteChange` is called after the deed. Without it, the second tap would find 20 unchanged
  // and pay with the renewed key.
  vi.mocked(tapGuard.noteChange).mockImplementation(() => void (tapGuard.isHasty = true));
  await tap();
  await tap();
  expect(deed).toHaveBeenCalledTimes(1);
});

it("keeps the key until an answer has come, so that a lost one isn't paid for twice", async () => {
  await price.refresh();
  deed.mockRejectedValueOnce(new NetworkError("无法连接"));
  await expect(tap()).rejects.toThrow();
  deed.mockRejectedValueOnce(new ApiError("上一次已经提交成功", 409));
  await expect(tap()).rejects.toThrow();
  await tap();
  await tap();
  // A network error is no answer, so the second call repeats the first key. The 409 and the
  // success each renew it, which makes three different keys in four calls.
  const [first, second, third, fourth] = deed.mock.calls.map(([once]) => once);
  expect(second).toBe(first);
  expect(new Set([first, third, fourth]).size).toBe(3);
});
