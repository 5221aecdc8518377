/** Shares the picture of a newly recruited employee: as a file, over the clipboard, or as a post. */

import type { HandlersOf } from '../../bridge/channelDeclarations.ts';
import type { recruitmentShareAPI } from '../../bridge/jobCandidatePictureSharing.ts';
import type { Desktop, DesktopWindow } from '../../desktop/desktop.ts';
import type { WebServiceAddresses } from './webServiceAddresses.ts';

export const MAX_PNG_BYTES = 8 * 1024 * 1024;
const DATA_URL_START = 'data:image/png;base64,';
const MAX_DATA_URL_LENGTH = (MAX_PNG_BYTES * 4) / 3 + 30;
const MAX_POST_LENGTH = 2000;
const MAX_FILE_NAME_LENGTH = 100;

const PNG_HEADER = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
/** The length of a PNG file's signature and first chunk, which holds the picture's size. */
const SMALLEST_PNG_BYTES = 33;
const CARD_WIDTH = 1200;
const CARD_HEIGHT = 675;

type SaveResult = { ok: true } | { ok: false; canceled?: true };

interface ShareDependencies {
  readonly savePng: (bytes: Uint8Array, filename: string) => Promise<SaveResult>;
  readonly copyPng: (bytes: Uint8Array) => Promise<void>;
  readonly copyText: (text: string) => Promise<void>;
  readonly openExternal: (url: string) => Promise<void>;
  readonly socialSites: WebServiceAddresses['socialSites'];
}

export const decodeRecruitmentPng = (value: unknown): Buffer => {
  const png = typeof value === 'string' && value.length <= MAX_DATA_URL_LENGTH ? decodeDataUrl(value) : null;
  if (!png || !isCard(png)) throw new Error('INVALID_SHARE_IMAGE');
  return png;
};

const decodeDataUrl = (url: string): Buffer | null => {
  if (!url.startsWith(DATA_URL_START)) return null;
  const base64 = url.slice(DATA_URL_START.length);
  const bytes = Buffer.from(base64, 'base64');
  // The decoder skips invalid characters. Only a valid text is the same after decoding and encoding.
  return bytes.toString('base64') === base64 ? bytes : null;
};

const isCard = (png: Buffer): boolean =>
  png.length >= SMALLEST_PNG_BYTES &&
  png.length <= MAX_PNG_BYTES &&
  png.subarray(0, 8).equals(PNG_HEADER) &&
  png.readUInt32BE(8) === 13 &&
  png.toString('latin1', 12, 16) === 'IHDR' &&
  png.readUInt32BE(16) === CARD_WIDTH &&
  png.readUInt32BE(20) === CARD_HEIGHT;

const shareText = (value: unknown): string => {
  if (typeof value !== 'string' || value.trim() === '' || value.length > MAX_POST_LENGTH) throw new Error('INVALID_SHARE_TEXT');
  return value;
};

const recruitmentSocialUrl = (target: unknown, text: unknown, sites: WebServiceAddresses['socialSites']): string => {
  const post = shareText(text);
  if (target === 'facebook') return sites.facebook;
  if (target !== 'x' && target !== 'threads') throw new Error('INVALID_SHARE_TARGET');
  const url = new URL(sites[target]);
  url.searchParams.set('text', post);
  return url.href;
};

/** Returns the name with special characters replaced by `_`, or null when it doesn't end in `.png`. */
const cleanFileName = (value: unknown): string | null => {
  if (typeof value !== 'string') return null;
  const name = value.replace(/[^A-Za-z0-9_.-]/g, '_').slice(0, MAX_FILE_NAME_LENGTH);
  return name.endsWith('.png') ? name : null;
};

/** No handler throws. They return `ok: false` instead, because the page shows the same text for every failure. */
export const createRecruitmentShareHandlers = (dependencies: ShareDependencies) => {
  const { savePng, copyPng, copyText, openExternal, socialSites } = dependencies;
  let saving = false;

  return {
    saveImage: async (image: unknown, filename: unknown): Promise<SaveResult> => {
      if (saving) return { ok: false };
      saving = true;
      try {
        const png = decodeRecruitmentPng(image);
        const name = cleanFileName(filename);
        return name ? await savePng(png, name) : { ok: false };
      } catch {
        return { ok: false };
      } finally {
        saving = false;
      }
    },
    copyImage: (image: unknown) => succeeds(() => copyPng(decodeRecruitmentPng(image))),
    copyText: (text: unknown) => succeeds(() => copyText(shareText(text))),
    openSocial: (target: unknown, text: unknown) => succeeds(() => openExternal(recruitmentSocialUrl(target, text, socialSites))),
  };
};

const succeeds = async (action: () => Promise<void>): Promise<{ ok: boolean }> => {
  try {
    await action();
    return { ok: true };
  } catch {
    return { ok: false };
  }
};

interface ShareShell {
  readonly desktop: Pick<Desktop, 'openExternal'>;
  readonly mainWindow: () => Pick<DesktopWindow, 'saveFile' | 'copyPng' | 'copyText'> | null;
  readonly socialSites: WebServiceAddresses['socialSites'];
}

export const createDesktopShareHandlers = ({ desktop, mainWindow, socialSites }: ShareShell) => {
  const window = () => {
    const shown = mainWindow();
    if (!shown) throw new Error('NO_WINDOW');
    return shown;
  };
  const share = createRecruitmentShareHandlers({
    savePng: async (bytes, filename) => {
      const outcome = await window().saveFile(filename, { name: 'PNG', extension: 'png', mediaType: 'image/png' }, bytes);
      return outcome === 'cancelled' ? { ok: false, canceled: true } : { ok: outcome === 'saved' };
    },
    copyPng: async (bytes) => window().copyPng(bytes),
    copyText: async (text) => window().copyText(text),
    openExternal: (url) => desktop.openExternal(url),
    socialSites,
  });
  return {
    'recruitment-share:save-image': share.saveImage,
    'recruitment-share:copy-image': share.copyImage,
    'recruitment-share:copy-text': share.copyText,
    'recruitment-share:open-social': share.openSocial,
  } satisfies HandlersOf<typeof recruitmentShareAPI>;
};
