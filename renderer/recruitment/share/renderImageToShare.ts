/** Makes a picture of the share card. Its fonts and images can load for a while, so an `AbortSignal` can cancel this. */
import { FALLBACK_CHARACTER_IMAGE } from '../../looks/staffLook.ts';
import { CARD_HEIGHT, CARD_WIDTH, type CardPictures, drawShareCard } from './drawShareCard.ts';
import { type RecruitmentShareCard, WEB_SITE } from './shareCardAndPostContent.ts';

const LOGO = '/images/bgimage/main/name.png';

const loadRecruitmentShareImage = async (src: string, signal: AbortSignal): Promise<HTMLImageElement> => {
  signal.throwIfAborted();
  const image = new Image();
  image.src = src;
  try {
    await image.decode();
  } catch {
    signal.throwIfAborted();
    throw new Error('SHARE_ASSET_FAILED');
  }
  signal.throwIfAborted();
  return image;
};

const loadPortrait = async (src: string, signal: AbortSignal): Promise<HTMLImageElement> => {
  try {
    return await loadRecruitmentShareImage(src, signal);
  } catch (error) {
    if (signal.aborted || src === FALLBACK_CHARACTER_IMAGE) throw error;
    return loadRecruitmentShareImage(FALLBACK_CHARACTER_IMAGE, signal);
  }
};

/** Loads the fonts that the card's texts need. Otherwise the canvas would use other fonts. */
const loadFonts = async ({ headline, name, companyName, grade }: RecruitmentShareCard): Promise<void> => {
  const fonts = [
    ['800 48px Pretendard', headline + name + companyName],
    ['700 48px Pretendard', name + companyName],
    ['500 23px Pretendard', name],
    ['700 76px Inter', name + companyName],
    ['500 18px Inter', WEB_SITE],
    ['700 68px Rajdhani', headline + grade],
    ['700 40px "Zen Kaku Gothic New"', headline + name + companyName],
    ['500 23px "Zen Kaku Gothic New"', name],
  ] as const;
  await Promise.all(fonts.map(([font, text]) => document.fonts.load(font, text)));
};

const loadPictures = async (card: RecruitmentShareCard, signal: AbortSignal): Promise<CardPictures> => {
  const [background, portrait, logo] = await Promise.all([
    loadRecruitmentShareImage(card.background, signal),
    loadPortrait(card.portrait, signal),
    loadRecruitmentShareImage(LOGO, signal),
    loadFonts(card),
  ]);
  return { background, portrait, logo };
};

export const renderRecruitmentShareImage = async (card: RecruitmentShareCard, signal: AbortSignal): Promise<Blob> => {
  const pictures = await loadPictures(card, signal);
  signal.throwIfAborted();
  const canvas = new OffscreenCanvas(CARD_WIDTH, CARD_HEIGHT);
  const layer = new OffscreenCanvas(CARD_WIDTH, CARD_HEIGHT);
  try {
    const [context, portraitLayer] = [canvas.getContext('2d'), layer.getContext('2d')];
    if (!context || !portraitLayer) throw new Error('SHARE_CANVAS_UNAVAILABLE');
    drawShareCard(context, portraitLayer, card, pictures);
    const blob = await canvas.convertToBlob({ type: 'image/png' });
    signal.throwIfAborted();
    return blob;
  } finally {
    // Frees the memory of both canvases now, instead of at some later time.
    for (const each of [canvas, layer]) each.width = each.height = 0;
  }
};

export const shareBlobDataUrl = (blob: Blob, signal: AbortSignal): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    signal.addEventListener('abort', () => reader.abort(), { once: true });
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(new Error('SHARE_ENCODING_FAILED'));
    reader.onabort = () => reject(signal.reason);
    reader.readAsDataURL(blob);
  });
