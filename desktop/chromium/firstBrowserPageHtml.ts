/** Makes the first page that the browser shows. Any program on the computer can read this page, so it must contain no secrets. */

const escapeText = (text: string): string => text.replace(/[&<]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/**
 * Returns a script that blocks the browser's keys and its context menu, and reports the first paint. `isFree` is a JavaScript
 * expression. Events for which it is true aren't blocked.
 */
const createGuard = (isFree: string): string => `
<script>
  for (const type of ['keydown', 'contextmenu']) addEventListener(type, (event) => (${isFree}) || event.preventDefault(), true);
  // Painted by the second one. A browser that thinks itself out of sight paints nothing, and may not say so.
  const painted = new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
  const unseen = new Promise((resolve) => {
    const look = () => document.hidden && resolve();
    document.addEventListener('visibilitychange', look);
    look();
    setTimeout(resolve, 1000);
  });
  Promise.race([painted, unseen]).then(() => fetch('/-/shown', { method: 'POST' }));
</script>`;

/** Returns the page in a form that is painted at once, while its scripts wait for `startPausedPageScripts`. */
export const pausePageScripts = (html: string): string =>
  html.replaceAll('<script type="module"', '<script type="asleep"') +
  createGuard(`event.altKey && event.key === 'F4' || !document.querySelector('[type=asleep]')`);

/** To be called in the page: starts the scripts that `pausePageScripts` has held back. */
export const startPausedPageScripts = `() => {
  for (const sleeping of document.querySelectorAll('[type=asleep]')) {
    const script = document.createElement('script');
    for (const { name, value } of sleeping.attributes) script.setAttribute(name, value);
    script.type = 'module';
    script.async = false;
    script.text = sleeping.text;
    sleeping.replaceWith(script);
  }
}`;

const messageStyle = `
  html { height: 100%; background: #0b1118; color: #e6edf3; font: 16px/1.6 Pretendard, system-ui, sans-serif; }
  body { box-sizing: border-box; display: grid; grid-template-rows: auto 1fr auto; height: 100%; margin: 0; padding: 2.5rem 3rem; }
  h1 { margin: 0 0 0.75rem; font-size: 1.25rem; }
  p { margin: 0 0 1.5rem; overflow: auto; white-space: pre-line; overflow-wrap: anywhere; }
  button { justify-self: end; padding: 0.5rem 2rem; border: 0; border-radius: 8px; background: #2f81f7; color: #fff;
    font: inherit; cursor: pointer; }`;

/**
 * Returns a page that shows a message. It centres and closes its own window, so that it works even in a browser that can't be
 * controlled.
 */
export const createMessagePage = (title: string, message: string): string =>
  `<!doctype html>
<meta charset="utf-8"><title>${escapeText(title)}</title><style>${messageStyle}</style>
<h1>${escapeText(title)}</h1><p>${escapeText(message)}</p><button autofocus onclick="window.close()">OK</button>
<script>
  const { availLeft, availTop, availWidth, availHeight } = screen;
  moveTo(availLeft + (availWidth - outerWidth) / 2, availTop + (availHeight - outerHeight) / 2);
  addEventListener('keydown', ({ key, shiftKey }) => key === 'Escape' && !shiftKey && close());
</script>` +
  // These keys answer the message, close it or copy its text. All others are blocked.
  createGuard(
    `event.key === 'Tab' || !event.shiftKey && ['Enter', ' ', 'a', 'c'].includes(event.key) || event.altKey && event.key === 'F4'`,
  );
