/** Serves the interface to the window, from the built files or from a development server. */
import path from 'node:path';
import type { Desktop, SchemeHandler } from '../../desktop/desktop.ts';
import { serveFile } from '../../desktop/system/serveFile.ts';
import { createAppFilesHandler, rendererDevRootUrl } from './interfaceFileResponses.ts';
import { readReplyForPage } from './tiles/tileDownload.ts';

type Environment = Readonly<Record<string, string | undefined>>;

export const createInterfaceFileServer = (
  { packaged, folders }: Pick<Desktop, 'packaged' | 'folders'>,
  { WL_DEV_PAGE_URL: developmentServer }: Environment,
): SchemeHandler => {
  if (developmentServer && !packaged) return createDevPageHandler(developmentServer);
  const serve = (...names: readonly string[]) => createAppFilesHandler(path.join(folders.application, ...names), serveFile);
  const built = serve('dist', 'renderer');
  // The build doesn't copy pictures and sounds: they are served from their own folders. Copying would slow down every build, and
  // links don't work on every disk.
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
    const reply = await readReplyForPage(await fetch(root + pathname.slice(1) + search));
    return reply.forPage();
  };
};
