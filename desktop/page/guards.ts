/** Keeps the browser out of the player's sight and the page where it is. */
import type { FlushablePageMessages } from './messages.ts';
import { isBrowserShortcut } from './shortcuts.ts';

export const installPageGuards = (messages: FlushablePageMessages): void => {
  guardInput();
  guardNavigation(messages);
  const reportView = () => messages.send('desktop:view', [innerWidth, innerHeight, document.hidden]);
  addEventListener('resize', reportView);
  document.addEventListener('visibilitychange', reportView);
  reportView();
};

const cancel = (event: Event): void => event.preventDefault();

const guardInput = (): void => {
  const capture = { capture: true, passive: false };
  addEventListener('keydown', (event) => isBrowserShortcut(event) && cancel(event), capture);
  // The page's zoom.
  addEventListener('wheel', (event) => event.ctrlKey && cancel(event), capture);
  addEventListener('contextmenu', cancel, capture);
  addEventListener('click', refuseNewTab, capture);
  addEventListener('auxclick', refuseNewTab, capture);
  // A file or address dropped beside the page's own targets would replace the page.
  addEventListener('dragover', (event) => {
    const { dataTransfer: dragged } = event;
    const leadsAway = (type: string) => type === 'Files' || type === 'text/uri-list';
    if (event.defaultPrevented || !dragged?.types.some(leadsAway)) return;
    event.preventDefault();
    dragged.dropEffect = 'none';
  });
};

/** A link clicked with the middle button or a key held opens a tab. The window refuses a new window, and tells of it. */
const refuseNewTab = (event: MouseEvent): void => {
  const link = event.composedPath().find((element) => element instanceof HTMLAnchorElement);
  const opensTab = event.button === 1 || event.ctrlKey || event.shiftKey || event.metaKey || event.altKey;
  if (!link?.href || !opensTab || event.button === 2) return;
  event.preventDefault();
  open(link.href);
};

const guardNavigation = ({ flush }: FlushablePageMessages): void => {
  let isReloading = false;
  navigation.addEventListener('navigate', (event) => {
    if (event.navigationType === 'reload') {
      // The last moment for a blocking call: the new page then reads what this one has written.
      flush();
      isReloading = true;
    } else if (!event.destination.sameDocument && event.downloadRequest === null) {
      event.preventDefault();
    }
  });
  addEventListener('beforeunload', (event) => {
    // Whatever else would end the page is the player closing the window, which the main process answers.
    if (!isReloading) event.preventDefault();
    isReloading = false;
  });
};
