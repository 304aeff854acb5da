const TIMEOUT_MS = 15_000;
/** Long enough for the whole app over a slow line. */
const INSTALL_MS = 60_000;

/** Whether the server has another build than the one that runs. */
export async function hasNewBuild(): Promise<boolean> {
  const reply = await fetch("/", { cache: "no-store", signal: AbortSignal.timeout(TIMEOUT_MS) });
  if (!reply.ok) throw new Error(`The start page answered ${reply.status}`);
  // The name of the first script changes with every build.
  const running = document.querySelector("script[type=module][src]")?.getAttribute("src") ?? "";
  return !(await reply.text()).includes(running);
}

/** Gets the build that the server has now ready to start. Answers false when it is the one that runs. */
export async function installNewBuild(): Promise<boolean> {
  if (!(await hasNewBuild())) return false;
  await updateWorker();
  return true;
}

/** A reload over a slow line shows what the service worker keeps, so that must be the new build too. */
async function updateWorker(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration();
  await registration?.update();
  const worker = registration?.installing;
  if (!worker) return;
  await new Promise<void>((resolve) => {
    setTimeout(resolve, INSTALL_MS);
    worker.addEventListener("statechange", () => {
      if (worker.state === "activated" || worker.state === "redundant") resolve();
    });
  });
}
