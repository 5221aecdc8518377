/** Runs in the window before the page's own scripts, at every load and in every frame. */

import { blockBrowserActions } from '../desktop/page/blockBrowserActions.ts';
import { connectToMainProcess } from '../desktop/page/connectToMainProcess.ts';
import { createMainProcessClient } from '../desktop/page/mainProcessClient.ts';
import { pageOrigin } from '../desktop/page/origin.ts';
import { publishPageApis } from './publishPageApis.ts';

if (window === window.top && location.origin === pageOrigin) {
  const messages = createMainProcessClient(connectToMainProcess());
  blockBrowserActions(messages);
  publishPageApis(window, messages);
}
