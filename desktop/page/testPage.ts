/** Connects the page of `window.test.ts` with the main process, as the bridge script does in the game. */

import { blockBrowserActions } from './blockBrowserActions.ts';
import { connectToMainProcess } from './connect.ts';
import { createPageMessages } from './pageMessages.ts';

const messages = createPageMessages(connectToMainProcess());
blockBrowserActions(messages);
Object.assign(window, { messages });
