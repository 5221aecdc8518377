/** What the browser shows first, while it can't be trusted yet with the page itself. Anybody may read it. */
import type { WindowOptions } from '../desktop.ts';

const escapeText = (text: string): string => text.replace(/[&<]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** The browser's keys and menus are held back from the first moment on; `keptKey` tells those left to the player. */
const createDocument = (title: string, style: string, body: string, keptKey: string): string => `<!doctype html>
<meta charset="utf-8"><title>${escapeText(title)}</title><style>${style}</style>${body}
<script>
  addEventListener('keydown', (event) => (${keptKey}) || event.preventDefault(), true);
  addEventListener('contextmenu', (event) => event.preventDefault(), true);
  // Painted by then.
  requestAnimationFrame(() => requestAnimationFrame(() => fetch('/-/shown', { method: 'POST' })));
</script>`;

/** Its title stays until the page has one of its own. */
export const createEmptyPage = ({ title, background }: Pick<WindowOptions, 'title' | 'background'>): string =>
  createDocument(title, `html { background: ${background} }`, '', `event.altKey && event.key === 'F4'`);

const messageStyle = `
  html { height: 100%; background: #0b1118; color: #e6edf3; font: 16px/1.6 Pretendard, system-ui, sans-serif; }
  body { box-sizing: border-box; display: grid; grid-template-rows: auto 1fr auto; height: 100%; margin: 0; padding: 2.5rem 3rem; }
  h1 { margin: 0 0 0.75rem; font-size: 1.25rem; }
  p { margin: 0 0 1.5rem; overflow: auto; white-space: pre-line; overflow-wrap: anywhere; }
  button { justify-self: end; padding: 0.5rem 2rem; border: 0; border-radius: 8px; background: #2f81f7; color: #fff;
    font: inherit; cursor: pointer; }`;

/** Finds its place on the screen by itself and ends with its button: the browser needn't obey anybody. */
export const createMessagePage = (title: string, message: string): string =>
  createDocument(
    title,
    messageStyle,
    `<h1>${escapeText(title)}</h1><p>${escapeText(message)}</p><button autofocus onclick="close()">OK</button>
<script>
  const { availLeft, availTop, availWidth, availHeight } = screen;
  moveTo(availLeft + (availWidth - outerWidth) / 2, availTop + (availHeight - outerHeight) / 2);
  addEventListener('keydown', ({ key, shiftKey }) => key === 'Escape' && !shiftKey && close());
</script>`,
    // Those that answer it or copy its text.
    `event.key === 'Tab' || !event.shiftKey && ['Enter', ' ', 'a', 'c'].includes(event.key) || event.altKey && event.key === 'F4'`,
  );
