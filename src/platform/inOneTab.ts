/** Runs `work` once no other work of this name is running, in any tab. Browsers without locks don't wait. */
export const inOneTab = <Result>(name: string, work: () => Promise<Result>): Promise<Result> =>
  globalThis.navigator?.locks?.request(name, work) ?? work();
