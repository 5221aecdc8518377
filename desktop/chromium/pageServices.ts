/** What the window does for the player inside its page. */
import type { DevtoolsSession } from './devtools.ts';
import { runInPage } from './runInPage.ts';

const toBase64 = (bytes: Uint8Array): string => Buffer.from(bytes).toString('base64');

export const copyText = (page: DevtoolsSession, text: string): Promise<void> =>
  runInPage(page, '(text) => navigator.clipboard.writeText(text)', text);

export const copyPng = (page: DevtoolsSession, bytes: Uint8Array): Promise<void> =>
  runInPage(page, copyPngScript, toBase64(bytes));

const copyPngScript = `async (base64) => {
  const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': new Blob([bytes], { type: 'image/png' }) })]);
}`;

/** Waits until the player has read the text. */
export const showMessage = (page: DevtoolsSession, title: string, message: string): Promise<void> =>
  runInPage(page, showMessageScript, title, message);

// In a shadow tree, where the styles of the page don't reach.
const showMessageScript = `(title, message) => new Promise((resolve) => {
  const host = document.body.appendChild(document.createElement('div'));
  const root = host.attachShadow({ mode: 'closed' });
  root.innerHTML = \`
    <style>
      dialog { color-scheme: dark; box-sizing: border-box; width: min(40rem, 90vw); max-height: 90vh; overflow: auto; padding: 2rem;
        border: 1px solid #2b3a4a; border-radius: 12px; background: #121a23; color: #e6edf3;
        font: 16px/1.6 Pretendard, system-ui, sans-serif; }
      dialog::backdrop { background: #000c; }
      h1 { margin: 0 0 0.75rem; font-size: 1.25rem; }
      p { margin: 0 0 1.5rem; white-space: pre-line; overflow-wrap: anywhere; }
      button { display: block; margin-left: auto; padding: 0.5rem 2rem; border: 0; border-radius: 8px;
        background: #2f81f7; color: #fff; font: inherit; cursor: pointer; }
    </style>
    <dialog><h1></h1><p></p><form method="dialog"><button autofocus>OK</button></form></dialog>\`;
  root.querySelector('h1').textContent = title;
  root.querySelector('p').textContent = message;
  const dialog = root.querySelector('dialog');
  dialog.addEventListener('close', () => { host.remove(); resolve(); });
  dialog.showModal();
})`;
