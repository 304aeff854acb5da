/*
 * Runs `PermissionHelper` against a pretended phone. `hold` makes `permissions` answer from a map,
 * and the cases then compare the result, the requests made and the titles of the dialogs opened.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { pages } from "../kernel/PageStack";
import { Scope } from "../kernel/Scope";
import { type PermissionName, permissions, type PermissionStatus } from "../platform/permissions";
import { confirm } from "./confirm";
import { PermissionHelper } from "./PermissionHelper";
import { PermissionRationaleDialog } from "./PermissionRationaleDialog";

vi.mock("../kernel/PageStack", () => ({ pages: {} }));
// Answers no, so `showSettings` stops before `inform`, which this mock doesn't have.
vi.mock("./confirm", () => ({ confirm: vi.fn(async () => false) }));

/** For each permission, its status now and after the app has requested it. */
type Phone = Partial<Record<PermissionName, [PermissionStatus, PermissionStatus?]>>;

const refused: [PermissionStatus] = ["permanentlyDenied"];
const asked = vi.spyOn(permissions, "request");
const rationale = vi.spyOn(PermissionRationaleDialog, "show");
let page: { scope: Scope };

beforeEach(() => {
  // Forgets the calls but keeps `confirm` answering no. The answer of `rationale` is set again
  // below, since some tests change it.
  vi.clearAllMocks();
  page = { scope: new Scope() };
  Object.assign(pages, { top: page });
  rationale.mockResolvedValue(true);
});

/**
 * A permission that `phone` doesn't name is "denied", and stays so when requested.
 */
function hold(phone: Phone) {
  const held = new Map(Object.entries(phone));
  const statusOf = (name: string) => held.get(name)?.[0] ?? "denied";
  vi.spyOn(permissions, "status").mockImplementation(async (name) => statusOf(name));
  asked.mockImplementation(async (name) => {
    // The status after the request becomes the current one, so later `status` calls see it too.
    held.set(name, [held.get(name)?.[1] ?? statusOf(name)]);
    return statusOf(name);
  });
}

const requests = () => asked.mock.calls.map(([name]) => name);
const dialogs = () => vi.mocked(confirm).mock.calls.map(([{ title }]) => title);

// The columns after the name are the phone, the result, the requests in order and the dialog
// titles. In the third case, `photos` and `storage` are refused for good and so aren't requested.
// `manageExternalStorage` is requested but remains just "denied", so its own explanation is
// skipped and only the last dialog opens.
it.each<[string, Phone, boolean, PermissionName[], string[]]>([
  ["goes on with what is granted", { storage: ["granted"] }, true, [], []],
  [
    "stops asking at the first yes",
    { photos: ["denied"], storage: ["denied", "granted"] },
    true,
    ["photos", "storage"],
    [],
  ],
  [
    "asks for all files where the album is closed for good",
    { photos: refused, storage: refused },
    false,
    ["manageExternalStorage"],
    ["存储权限被拒绝"],
  ],
  [
    "leads to the settings for each refusal for good",
    { photos: refused, storage: refused, manageExternalStorage: refused },
    false,
    [],
    ["文件管理权限", "存储权限被拒绝"],
  ],
  [
    "explains a refusal for good on being asked",
    { photos: refused, storage: refused, manageExternalStorage: ["denied", "permanentlyDenied"] },
    false,
    ["manageExternalStorage"],
    ["文件管理权限", "存储权限被拒绝"],
  ],
])("saving %s", async (_, phone, allowed, expectedRequests, expectedDialogs) => {
  hold(phone);
  expect(await PermissionHelper.checkStoragePermission()).toBe(allowed);
  expect(requests()).toEqual(expectedRequests);
  expect(dialogs()).toEqual(expectedDialogs);
});

it("asks the system nothing when the person declines the explanation", async () => {
  hold({});
  rationale.mockResolvedValue(false);
  expect(await PermissionHelper.ensureGalleryReadWithRationale()).toBe(false);
  expect(requests()).toEqual([]);
});

// The page closes while the explanation is open. The requests still go out, and `photos` ends up
// refused for good, which would normally open the settings dialog. The ended scope prevents that.
it("opens no dialog over another page once the asking one has closed", async () => {
  hold({ photos: ["denied", "permanentlyDenied"] });
  rationale.mockImplementation(async () => {
    page.scope.end();
    return true;
  });
  expect(await PermissionHelper.ensureGalleryReadWithRationale()).toBe(false);
  expect(requests()).toEqual(["photos", "storage"]);
  expect(dialogs()).toEqual([]);
});
