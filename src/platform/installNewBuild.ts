/**
 * Compares the start page on the server with the script that the running page has loaded, and if
 * they differ, has the service worker fetch the new build. The caller gets true once the worker is
 * done or the wait has run out, and can then reload.
 */
const TIMEOUT_MS = 15_000;
const INSTALL_MS = 60_000;

export async function hasNewBuild(): Promise<boolean> {
  const reply = await fetch("/", { cache: "no-store", signal: AbortSignal.timeout(TIMEOUT_MS) });
  if (!reply.ok) throw new Error(`The start page answered ${reply.status}`);
  const running = document.querySelector("script[type=module][src]")?.getAttribute("src") ?? "";
  // A build counts as new once the served page no longer names the address of the running script.
  return !(await reply.text()).includes(running);
}

export async function installNewBuild(): Promise<boolean> {
  if (!(await hasNewBuild())) return false;
  await updateWorker();
  return true;
}

/** Updates the service worker, since a reload over a slow connection shows the build that it has cached. */
async function updateWorker(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration();
  await registration?.update();
  const worker = registration?.installing;
  if (!worker) return;
  await new Promise<void>((resolve) => {
    // A new worker can stay installed without activating while older pages are open, so the wait
    // has an end.
    setTimeout(resolve, INSTALL_MS);
    worker.addEventListener("statechange", () => {
      if (worker.state === "activated" || worker.state === "redundant") resolve();
    });
  });
}
