/** Where the window gets the interface from. */
import path from 'node:path';
import type { Desktop, SchemeHandler } from '../../desktop/desktop.ts';
import { fileResponse } from '../../desktop/system/fileResponse.ts';
import { createAppFilesHandler, rendererDevRootUrl } from './appFiles.ts';
import { readReply } from './tiles/upstream.ts';

type Environment = Readonly<Record<string, string | undefined>>;

export const createInterfaceFiles = (
  { packaged, folders }: Pick<Desktop, 'packaged' | 'folders'>,
  { WL_DEV_PAGE_URL: developmentServer }: Environment,
): SchemeHandler =>
  developmentServer && !packaged
    ? createDevPageHandler(developmentServer)
    : createAppFilesHandler(path.join(folders.application, 'dist', 'renderer'), fileResponse);

const createDevPageHandler = (address: string): SchemeHandler => {
  const root = rendererDevRootUrl(address);
  return async ({ url }) => {
    const { pathname, search } = new URL(url);
    const reply = await readReply(await fetch(root + pathname.slice(1) + search));
    return reply.forPage();
  };
};
