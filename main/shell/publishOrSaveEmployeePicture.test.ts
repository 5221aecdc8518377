import { expect, test } from 'vitest';
import {
  createDesktopShareHandlers,
  createRecruitmentShareHandlers,
  decodeRecruitmentPng,
  MAX_PNG_BYTES,
} from './publishOrSaveEmployeePicture.ts';
import { findWebServiceAddresses } from './webServiceAddresses.ts';

const pngFile = ({ width = 1200, height = 675, size = 34, signature = 0x89504e47 } = {}): Buffer => {
  const bytes = Buffer.alloc(size);
  bytes.writeUInt32BE(signature, 0);
  bytes.writeUInt32BE(0x0d0a1a0a, 4);
  bytes.writeUInt32BE(13, 8);
  bytes.write('IHDR', 12);
  bytes.writeUInt32BE(width, 16);
  bytes.writeUInt32BE(height, 20);
  return bytes;
};
const dataUrl = (bytes: Buffer): string => `data:image/png;base64,${bytes.toString('base64')}`;
const card = dataUrl(pngFile());

test('the picture of an employee card is accepted up to 8 MiB', () => {
  expect(decodeRecruitmentPng(card)).toEqual(pngFile());
  expect(decodeRecruitmentPng(dataUrl(pngFile({ size: MAX_PNG_BYTES })))).toHaveLength(MAX_PNG_BYTES);
});

test.each<[string, unknown]>([
  ['one line too high', dataUrl(pngFile({ height: 676 }))],
  ['a JPEG', dataUrl(pngFile({ signature: 0xffd8ffe0 }))],
  ['cut off in its first chunk', dataUrl(pngFile().subarray(0, 32))],
  ['one byte too large', dataUrl(pngFile({ size: MAX_PNG_BYTES + 1 }))],
  ['Base64 without its padding', card.replace(/=+$/, '')],
  ['Base64 with a line break', card.replace('AAAA', 'AA\nAA')],
  ['Base64 with a line break at the end', `${card}\n`],
  ['Base64 with stray bits before the padding', card.replace(/A==$/, 'B==')],
  ['Base64 with the characters for web addresses', dataUrl(pngFile({ size: 36 }).fill(0xff, 33)).replace(/\/+$/, '____')],
  ['another media type', card.replace('png', 'gif')],
  ['not a string', { length: 3 }],
])('an invalid picture of an employee card is refused: %s', (_name, image) => {
  expect(() => decodeRecruitmentPng(image)).toThrow('INVALID_SHARE_IMAGE');
});

const shareWith = (saveFile: () => Promise<'saved' | 'cancelled' | 'failed'> = async () => 'saved') => {
  const done: unknown[][] = [];
  const share = createDesktopShareHandlers({
    desktop: { openExternal: async (url) => void done.push(['open', url]) },
    mainWindow: () => ({
      saveFile: (name, filter, bytes) => {
        done.push(['save', name, filter.extension, bytes.length]);
        return saveFile();
      },
      copyPng: async (bytes) => void done.push(['copy', bytes.length]),
      copyText: async (text) => void done.push(['copy', text]),
    }),
    socialSites: findWebServiceAddresses(false, {}).socialSites,
  });
  return { share, done };
};

test('an employee card can be saved, copied and posted', async () => {
  const { share, done } = shareWith();

  expect(await share['recruitment-share:save-image'](card, 'Kim Min! 1.png')).toEqual({ ok: true });
  expect(await share['recruitment-share:copy-image'](card)).toEqual({ ok: true });
  expect(await share['recruitment-share:copy-text'](' new\ncaptain ')).toEqual({ ok: true });
  expect(await share['recruitment-share:open-social']('x', 'new captain & crew')).toEqual({ ok: true });
  expect(await share['recruitment-share:open-social']('threads', '기장')).toEqual({ ok: true });
  expect(await share['recruitment-share:open-social']('facebook', 'new captain')).toEqual({ ok: true });

  expect(done).toEqual([
    ['save', 'Kim_Min__1.png', 'png', 34],
    ['copy', 34],
    ['copy', ' new\ncaptain '],
    ['open', 'https://x.com/intent/tweet?text=new+captain+%26+crew'],
    ['open', 'https://www.threads.com/intent/post?text=%EA%B8%B0%EC%9E%A5'],
    ['open', 'https://www.facebook.com/'],
  ]);
});

test('a request to share an invalid text, picture or file name is refused', async () => {
  const { share, done } = shareWith();
  const post = share['recruitment-share:open-social'];

  const answers = await Promise.all([
    share['recruitment-share:copy-image']('data:image/png;base64,'),
    share['recruitment-share:copy-text']('a'.repeat(2001)),
    post('facebook', ' \n'),
    post('x', ''),
    post('elsewhere', 'new captain'),
  ]);
  for (const name of ['card', 'card.PNG', '', `${'a'.repeat(97)}.png`]) {
    answers.push(await share['recruitment-share:save-image'](card, name));
  }

  expect(answers).toEqual(answers.map(() => ({ ok: false })));
  expect(done).toEqual([]);
  expect(await share['recruitment-share:copy-text']('a'.repeat(2000))).toEqual({ ok: true });
});

test("a second picture can't be saved while the dialog for the first one is open", async () => {
  let close: (outcome: 'cancelled' | 'failed') => void = () => undefined;
  const { share, done } = shareWith(() => new Promise((resolve) => (close = resolve)));
  const save = () => share['recruitment-share:save-image'](card, 'card.png');

  for (const [outcome, answer] of [
    ['cancelled', { ok: false, canceled: true }],
    ['failed', { ok: false }],
  ] as const) {
    const first = save();
    expect(await save()).toEqual({ ok: false });
    close(outcome);
    expect(await first).toEqual(answer);
  }
  expect(done).toHaveLength(2);
});

test('if the clipboard or the browser fails, the page gets the answer `ok: false`, and no error', async () => {
  const fail = () => Promise.reject(new Error('no clipboard'));
  const share = createRecruitmentShareHandlers({
    savePng: fail,
    copyPng: fail,
    copyText: fail,
    openExternal: fail,
    socialSites: findWebServiceAddresses(false, {}).socialSites,
  });
  const answers = [share.saveImage(card, 'card.png'), share.copyImage(card), share.copyText('a'), share.openSocial('x', 'a')];
  expect(await Promise.all(answers)).toEqual(answers.map(() => ({ ok: false })));
});
