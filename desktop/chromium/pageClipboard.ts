/** Copies texts and pictures to the clipboard, through the page. */
import type { DevtoolsSession } from './devtoolsProtocolClient.ts';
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
