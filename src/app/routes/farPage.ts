import type { ComponentType } from "react";
import { lazyPage } from "../lazyPage";
import type { pageFiles } from "./pageFiles";

type PageFiles = typeof pageFiles;

/** What the page in a file takes. */
type PropsOf<File> =
  File extends Readonly<Record<string, ComponentType<infer Props>>> ? Props : never;

/** A page that few open first: where its code lies is itself looked up when needed. */
export function farPage<Name extends keyof PageFiles>(name: Name) {
  type Props = PropsOf<Awaited<ReturnType<PageFiles[Name]>>>;
  return lazyPage<Props & object>(async () => {
    const { pageFiles } = await import("./pageFiles");
    return pageFiles[name]() as Promise<Readonly<Record<string, ComponentType<Props & object>>>>;
  });
}
