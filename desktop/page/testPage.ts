/** Connects the page of `window.test.ts` with the main process, as the bridge script does in the game. */

import { blockBrowserActions } from './blockBrowserActions.ts';
import { connectToMainProcess } from './connectToMainProcess.ts';
import { createMainProcessClient } from './mainProcessClient.ts';

const messages = createMainProcessClient(connectToMainProcess());
blockBrowserActions(messages);
Object.assign(window, { messages });
