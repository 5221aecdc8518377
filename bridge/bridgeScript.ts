/** Runs in the window before the page's own scripts, at every load and in every frame. */
import { connectToMainProcess } from '../desktop/page/connect.ts';
import { installPageGuards } from '../desktop/page/guards.ts';
import { createPageMessages } from '../desktop/page/messages.ts';
import { pageOrigin } from '../desktop/page/origin.ts';
import { publishBridgeObjects } from './publish.ts';

if (window === window.top && location.origin === pageOrigin) {
  const messages = createPageMessages(connectToMainProcess());
  installPageGuards(messages);
  publishBridgeObjects(window, messages);
}
