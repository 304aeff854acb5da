/**
 * Runs the page of a weekly story campaign: it shows the current topic and the time left, loads a
 * list of works, and passes taps on to the surrounding app. A call to the app leaves as JSON with
 * an id, and the reply comes back through `NimboBridge`, where the id finds the promise that waits
 * in `calls`. Outside the app, such a call only shows a hint.
 */
const TOPICS = [
  ["花开的声音", "有人听见了，有人假装没听见。"],
  ["春雨未停", "伞只有一把，要去的地方有两个。"],
  ["一封迟到的信", "它晚了整整一个冬天。"],
  ["去见一个人", "票买好了，话还没有想好。"],
  ["院子里的树", "它比我们先知道，谁要回来。"],
];
const HOUR_MS = 60 * 60 * 1000;
const DAY_MS = 24 * HOUR_MS;
const WEEK_MS = 7 * DAY_MS;
/** A Monday, 00:00 in Beijing. */
const FIRST_WEEK = Date.UTC(2025, 2, 2, 16);
const PETALS = 14;
const TOAST_MS = 2400;

const $ = (id) => document.getElementById(id);
const onTap = (element, action) => element.addEventListener("click", action);

const calls = new Map();
window.NimboBridge = {
  _handleNativeCallback(reply) {
    calls.get(reply.id)?.(reply);
    calls.delete(reply.id);
  },
};

/** The app may answer late: `app.openPage`, for example, is answered when the opened page closes. */
async function callApp(method, params) {
  if (!window.NimboNative) return say("在澜朵 App 里打开本页，就可以参加啦");
  // Browsers offer `randomUUID` only in secure contexts, so a page loaded over plain HTTP may need
  // the fallback.
  const id = crypto.randomUUID?.() ?? String(Math.random());
  // Registered before the message is sent, so that the reply finds its promise.
  const answered = new Promise((resolve) => calls.set(id, resolve));
  window.NimboNative.postMessage(JSON.stringify({ id, method, params }));
  const { ok, code } = await answered;
  if (!ok) say(code === "NOT_AUTH" ? "登录后就可以投稿啦" : "没有打开，请再试一次");
}

let hiding;
function say(text) {
  // Otherwise the timer of an earlier toast would hide this one too soon.
  clearTimeout(hiding);
  $("toast").textContent = text;
  $("toast").classList.add("shown");
  hiding = setTimeout(() => $("toast").classList.remove("shown"), TOAST_MS);
}

function showWeek() {
  const passed = Date.now() - FIRST_WEEK;
  // After 8.5 weeks, 8 % 5 picks the topic at index 3, "去见一个人". The topics start over every five
  // weeks.
  const [title, hint] = TOPICS[Math.floor(passed / WEEK_MS) % TOPICS.length];
  const left = WEEK_MS - (passed % WEEK_MS);
  const days = Math.floor(left / DAY_MS);
  const hours = Math.floor((left % DAY_MS) / HOUR_MS);
  const minutes = Math.ceil((left % HOUR_MS) / 60_000);
  $("topic").textContent = title;
  $("hint").textContent = hint;
  $("left").textContent = days > 0 ? `${days} 天 ${hours} 小时` : `${hours} 小时 ${minutes} 分`;
}

async function showWorks() {
  try {
    const reply = await fetch("../works");
    const { data } = await reply.json();
    $("works").replaceChildren(...data.items.map(cardOf));
  } catch {
    // An answer without `data.items` also ends here, because reading it throws.
    const retry = document.createElement("button");
    retry.textContent = "没有加载出来，点这里重试";
    onTap(retry, showWorks);
    $("works").replaceChildren(retry);
  }
  $("works").ariaBusy = "false";
}

function cardOf({ post_id, title, cover_url, user_info, like_count }) {
  const card = document.createElement("button");
  card.className = "card";
  const cover = Object.assign(new Image(), { src: cover_url, alt: "", loading: "lazy" });
  cover.addEventListener("error", () => cover.replaceWith(document.createElement("i")));
  const name = document.createElement("b");
  name.textContent = title;
  const about = document.createElement("small");
  // A missing name or a count of 0 is dropped together with its separator.
  about.textContent = [user_info?.user_name, like_count && `${like_count} 赞`]
    .filter(Boolean)
    .join(" · ");
  card.append(cover, name, about);
  onTap(card, () => callApp("video.openDetail", { postId: post_id }));
  return card;
}

function letPetalsFall() {
  const petals = Array.from({ length: PETALS }, (_, index) => {
    const petal = document.createElement("i");
    // Runs from 0.5 to 1.25, and larger petals fall faster: index 1 gives about 1.08 and 12
    // seconds, index 0 gives 0.5 and 26 seconds. The negative delay starts each later petal
    // partway through its fall.
    const nearness = 0.5 + ((index * 37) % 10) / 12;
    petal.style.cssText = `left: ${(index * 61) % 100}%; scale: ${nearness};
      animation-duration: ${13 / nearness}s; animation-delay: ${-index * 1.7}s`;
    return petal;
  });
  document.querySelector(".petals").append(...petals);
}

for (const button of document.querySelectorAll("[data-open]"))
  onTap(button, () => callApp("app.openPage", { path: button.dataset.open }));
onTap($("share"), () =>
  callApp("share.panel", { title: "春日短剧周", content: "用三分钟，讲一个关于春天的故事" }),
);
onTap($("join"), () => $("sources").showModal());
$("sources").addEventListener("close", () => {
  const method = $("sources").returnValue;
  // Closing the dialog with Escape keeps the old `returnValue`, so without this reset a cancelled
  // dialog would repeat the last choice.
  $("sources").returnValue = "";
  if (method) void callApp(method, { maxItems: 9, maxSelection: 1 });
});

letPetalsFall();
showWeek();
setInterval(showWeek, 30_000);
void showWorks();
