/**
 * Blocks the browser's shortcuts, menus and navigation, so that the player sees only the game. Also keeps the page running while
 * it is hidden, and tells the main process the page's size, and whether the page is hidden.
 */

import { isBrowserKeyboardShortcut } from './isBrowserKeyboardShortcut.ts';
import type { FlushableMainProcessClient } from './mainProcessClient.ts';

export const blockBrowserActions = (messages: FlushableMainProcessClient): void => {
  guardInput();
  guardNavigation(messages);
  stayAwake();
  const reportView = () => messages.send('desktop:view', [innerWidth, innerHeight, document.hidden]);
  addEventListener('resize', reportView);
  document.addEventListener('visibilitychange', reportView);
  reportView();
};

const cancel = (event: Event): void => event.preventDefault();

const guardInput = (): void => {
  const capture = { capture: true, passive: false };
  addEventListener('keydown', (event) => isBrowserKeyboardShortcut(event) && cancel(event), capture);
  // Keeps Ctrl and the mouse wheel from zooming the page.
  addEventListener('wheel', (event) => event.ctrlKey && cancel(event), capture);
  addEventListener('contextmenu', cancel, capture);
  addEventListener('click', refuseNewTab, capture);
  addEventListener('auxclick', refuseNewTab, capture);
  // Without this, a file or address that is dropped beside the page's drop targets would replace the page.
  addEventListener('dragover', (event) => {
    const { dataTransfer: dragged } = event;
    const leadsAway = (type: string) => type === 'Files' || type === 'text/uri-list';
    if (event.defaultPrevented || !dragged?.types.some(leadsAway)) return;
    event.preventDefault();
    dragged.dropEffect = 'none';
  });
};

/**
 * Stops a click that would open a link in a new tab, and calls `open` instead. `open` can't open a tab either, but it tells the
 * game the link's address.
 */
const refuseNewTab = (event: MouseEvent): void => {
  const link = event.composedPath().find((element) => element instanceof HTMLAnchorElement);
  const opensTab = event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey || event.altKey;
  if (!link?.href || !opensTab || event.button === 2) return;
  event.preventDefault();
  open(link.href);
};

/** Edge freezes pages that have been hidden for a while, but not those that hold a lock. This lock is never released. */
const stayAwake = (): void => void navigator.locks.request('awake', () => new Promise(() => undefined));

const guardNavigation = ({ flush }: FlushableMainProcessClient): void => {
  let isReloading = false;
  navigation.addEventListener('navigate', (event) => {
    if (event.navigationType === 'reload') {
      // This is the last moment to send what the page has written, so that the reloaded page can read it.
      flush();
      isReloading = true;
    } else if (!event.destination.sameDocument && event.downloadRequest === null) {
      event.preventDefault();
    }
  });
  addEventListener('beforeunload', (event) => {
    // If the page isn't reloading, the player wants to close the window. The main process decides whether that happens.
    if (!isReloading) event.preventDefault();
    isReloading = false;
  });
};
