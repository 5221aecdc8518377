/** Draws the share card: the new employee in front of the workplace, and the texts. Positions are pixels from the top left. */

import { cover, fittedText, shareTextLines } from './fitPicturesAndTexts.ts';
import { type RecruitmentShareCard, WEB_SITE } from './shareCardAndPostContent.ts';

export const CARD_WIDTH = 1200;
export const CARD_HEIGHT = 675;

export interface CardPictures {
  readonly background: HTMLImageElement;
  readonly portrait: HTMLImageElement;
  readonly logo: HTMLImageElement;
}

type Context = OffscreenCanvasRenderingContext2D;
type Stops = readonly (readonly [at: number, color: string])[];

const TEXT_X = 648;
const TEXT_WIDTH = 492;
const GOLD = '#d6b369';

const fill = (context: Context, color: string | CanvasGradient, x: number, y: number, width: number, height: number): void => {
  context.fillStyle = color;
  context.fillRect(x, y, width, height);
};

const fade = (context: Context, line: readonly [number, number, number, number], stops: Stops): CanvasGradient => {
  const gradient = context.createLinearGradient(...line);
  for (const [at, color] of stops) gradient.addColorStop(at, color);
  return gradient;
};

const write = (context: Context, text: string, color: string, x: number, y: number): void => {
  context.fillStyle = color;
  context.fillText(text, x, y);
};

const drawPortrait = (context: Context, layer: Context, portrait: HTMLImageElement): void => {
  cover(layer, portrait, { x: 24, y: 34, width: 636, height: 803 }, true);
  layer.globalCompositeOperation = 'destination-in';
  const mask = fade(
    layer,
    [0, 480, 0, CARD_HEIGHT],
    [
      [0, 'rgb(0 0 0)'],
      [1, 'rgb(0 0 0 / 0)'],
    ],
  );
  fill(layer, mask, 0, 0, CARD_WIDTH, CARD_HEIGHT);
  context.drawImage(layer.canvas, 0, 0);
};

const drawShades = (context: Context): void => {
  const side = fade(
    context,
    [0, 0, CARD_WIDTH, 0],
    [
      [0, 'rgba(5,12,27,.08)'],
      [0.39, 'rgba(5,12,27,.04)'],
      [0.83, 'rgba(5,12,27,.83)'],
    ],
  );
  const bottom = fade(
    context,
    [0, CARD_HEIGHT, 0, 330],
    [
      [0, 'rgba(4,9,22,.96)'],
      [1, 'rgba(4,9,22,0)'],
    ],
  );
  for (const shade of [side, bottom]) fill(context, shade, 0, 0, CARD_WIDTH, CARD_HEIGHT);
};

type Face = (weight: number, size: number) => string;
const pretendard: Face = (weight, size) => `${weight} ${size}px Pretendard`;
const zenKaku: Face = (weight, size) => `${weight} ${size}px "Zen Kaku Gothic New"`;
const inter: Face = (weight, size) => `${weight} ${size}px Inter`;
const rajdhani: Face = (weight, size) => `${weight} ${size}px Rajdhani`;

/** Draws the headline, and returns the y position at which the text below it begins. */
const drawHeadline = (context: Context, { headline, language }: RecruitmentShareCard): number => {
  const step = language === 'en' ? 65 : 60;
  context.font = { en: rajdhani(700, 68), ja: zenKaku(700, 40), ko: pretendard(800, 46) }[language];
  const broken = {
    en: () => headline.split(' '),
    ja: () => headline.replace('が', 'が\n').split('\n'),
    ko: () => shareTextLines(context, headline, TEXT_WIDTH),
  }[language]();
  const lines = broken.slice(0, 2);
  for (const [index, line] of lines.entries()) write(context, line, '#efdeba', TEXT_X, 162 + index * step);
  const below = 162 + lines.length * step + 10;
  fill(context, GOLD, TEXT_X, below, 52, 3);
  return below + 29;
};

const drawPerson = (context: Context, card: RecruitmentShareCard, y: number): void => {
  const { language, grade, gradeColor, role, name } = card;
  const body = language === 'ja' ? zenKaku : pretendard;
  context.font = rajdhani(700, 50);
  write(context, grade, gradeColor, TEXT_X, y);
  const { width } = context.measureText(grade);
  fill(context, 'rgba(228,210,174,.35)', 668 + width, y + 6, 1, 27);
  context.font = body(500, 23);
  write(context, role, '#c5d3e7', 685 + width, y + 7);

  const nameFont = (size: number) => (language === 'en' ? inter : body)(language === 'ko' ? 800 : 700, size);
  const size = fittedText(context, name, nameFont, [76, 34], TEXT_WIDTH);
  const lines = shareTextLines(context, name, TEXT_WIDTH).slice(0, 2);
  for (const [index, line] of lines.entries()) write(context, line, '#f4f7ff', TEXT_X, y + 63 + index * (size + 5));
};

const drawCompany = (context: Context, companyName: string): void => {
  fill(context, 'rgba(213,226,244,.17)', 60, 487, 1080, 1);
  fill(context, GOLD, 60, 555, 4, 34);
  const font = (size: number) => `${inter(700, size)}, Pretendard, "Zen Kaku Gothic New"`;
  fittedText(context, companyName, font, [26, 18], 790);
  const lines = shareTextLines(context, companyName, 790).slice(0, 2);
  for (const [index, line] of lines.entries()) write(context, line, '#f3d99b', 80, 558 + index * 25);
};

const drawProduct = (context: Context, logo: HTMLImageElement): void => {
  const width = 208;
  const height = (width * logo.naturalHeight) / logo.naturalWidth;
  context.drawImage(logo, 932, 511, width, height);
  context.font = inter(500, 18);
  write(context, WEB_SITE, '#c3d0e2', 932 + (width - context.measureText(WEB_SITE).width) / 2, 511 + height + 7);
  context.strokeStyle = 'rgba(235,196,116,.28)';
  context.beginPath();
  context.moveTo(22, 22);
  context.lineTo(1178, 22);
  context.stroke();
};

/** Draws the card on `context`. `layer` is a second canvas for fading out the portrait: it has to be empty and equally large. */
export const drawShareCard = (context: Context, layer: Context, card: RecruitmentShareCard, pictures: CardPictures): void => {
  context.textBaseline = 'top';
  cover(context, pictures.background, { x: 0, y: 0, width: CARD_WIDTH, height: CARD_HEIGHT });
  drawPortrait(context, layer, pictures.portrait);
  drawShades(context);
  drawPerson(context, card, drawHeadline(context, card));
  drawCompany(context, card.companyName);
  drawProduct(context, pictures.logo);
};
