/** Connects the page of `window.test.ts` with the main process, as the bridge script does in the game. */
import { connectToMainProcess } from './connect.ts';
import { installPageGuards } from './guards.ts';
import { createPageMessages } from './messages.ts';

const messages = createPageMessages(connectToMainProcess());
installPageGuards(messages);
Object.assign(window, { messages });
