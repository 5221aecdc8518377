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
): SchemeHandler => {
  if (developmentServer && !packaged) return createDevPageHandler(developmentServer);
  const serve = (...names: readonly string[]) => createAppFilesHandler(path.join(folders.application, ...names), fileResponse);
  const built = serve('dist', 'renderer');
  // Pictures and sounds stay where they were made: copies would slow every build down, and not every disk knows links.
  const made = [serve('dist', 'pictures'), serve('renderer')];
  return async (request) => {
    let answer = await built(request);
    for (const look of made) if (answer.status === 404) answer = await look(request);
    return answer;
  };
};

const createDevPageHandler = (address: string): SchemeHandler => {
  const root = rendererDevRootUrl(address);
  return async ({ url }) => {
    const { pathname, search } = new URL(url);
    const reply = await readReply(await fetch(root + pathname.slice(1) + search));
    return reply.forPage();
  };
};
