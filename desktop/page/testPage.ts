/** What the bridge script is to the game, for the test of the window. */
import { connectToMainProcess } from './connect.ts';
import { installPageGuards } from './guards.ts';
import { createPageMessages } from './messages.ts';

const messages = createPageMessages(connectToMainProcess());
installPageGuards(messages);
Object.assign(window, { messages });
