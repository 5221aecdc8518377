/** Turns SVG into pixels. The only font for texts is Pretendard, in the weights below. */
import { Resvg } from '@resvg/resvg-js';
import type { Pixels } from '../drawing.ts';

const fontFiles = ['Medium', 'Bold', 'ExtraBold', 'Black'].map(
  (weight) => `node_modules/pretendard/dist/public/static/Pretendard-${weight}.otf`,
);

/** Draws the SVG at its own size, at the given width, or at a share of its own size. */
export const rasterize = (svg: string, width?: number, share = 1): Pixels => {
  const resvg = new Resvg(svg, {
    font: { fontFiles, loadSystemFonts: false, defaultFontFamily: 'Pretendard' },
    fitTo: width === undefined ? { mode: 'zoom', value: share } : { mode: 'width', value: width },
  });
  const image = resvg.render();
  return { width: image.width, height: image.height, rgba: separateOpacity(image.pixels) };
};

/** Divides the colours by their opacity, because the renderer returns them premultiplied. */
const separateOpacity = (pixels: Uint8Array): Uint8Array => {
  for (let at = 0; at < pixels.length; at += 4) {
    const opacity = pixels[at + 3] ?? 0;
    if (opacity === 0 || opacity === 255) continue;
    for (let channel = at; channel < at + 3; channel++)
      pixels[channel] = Math.min(255, Math.round(((pixels[channel] ?? 0) * 255) / opacity));
  }
  return pixels;
};
