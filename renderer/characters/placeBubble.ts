/** Measures a screen and puts its speech bubble beside the character, as long as the bubble is shown. */

import { type CharacterMask, type CharacterPictureOrVideo, captureCharacterMask } from './characterSilhouette.ts';
import { characterBubbleLayout, containedPortrait } from './portraitAndBubbleAreas.ts';
import { CHARACTER_BUBBLE_SCREENS, type CharacterBubbleScreenKey } from './screensWithSpeechBubbles.ts';
import type { Rectangle } from './speechBubbleGeometry.ts';

const find = (root: ParentNode, selector: string): HTMLElement | null => root.querySelector<HTMLElement>(selector);

/** Returns the scale of the screen: how many pixels of the window one layout pixel takes up. */
const scaleOf = (drawn: number, layout: number): number => (layout > 0 ? drawn / layout : 1);

const measureFrom = (root: HTMLElement) => {
  const origin = root.getBoundingClientRect();
  const scaleX = scaleOf(origin.width, root.offsetWidth);
  const scaleY = scaleOf(origin.height, root.offsetHeight);
  return (element: Element): Rectangle => {
    const { left, top, width, height } = element.getBoundingClientRect();
    return {
      left: (left - origin.left) / scaleX,
      top: (top - origin.top) / scaleY,
      width: width / scaleX,
      height: height / scaleY,
    };
  };
};

/**
 * The masks that show where each picture is opaque, by the picture's address. They are kept, because decoding a picture again
 * would delay the screen that opens.
 */
const masks = new Map<string, CharacterMask | null>();

/** Returns the mask of the picture or video. Each file is read only once, as soon as it is loaded. */
const findHead = (media: CharacterPictureOrVideo): CharacterMask | null => {
  const source = media.currentSrc || media.src;
  const known = masks.get(source);
  if (known !== undefined) return known;
  const { mask, loading } = captureCharacterMask(media);
  if (!loading) masks.set(source, mask);
  return mask;
};

/** Returns the area that the picture or video fills, without the empty space around it in its box. */
const findPortrait = (frame: HTMLElement, media: CharacterPictureOrVideo, place: Rectangle, centerPng: boolean): Rectangle => {
  const box = {
    left: place.left + media.offsetLeft,
    top: place.top + media.offsetTop,
    width: media.offsetWidth || frame.offsetWidth,
    height: media.offsetHeight || frame.offsetHeight,
  };
  return media instanceof HTMLVideoElement
    ? containedPortrait(box, media.videoWidth, media.videoHeight, true)
    : containedPortrait(box, media.naturalWidth, media.naturalHeight, centerPng);
};

const pixels = (value: number): string => `${Math.round(value * 100) / 100}px`;

/** Keeps the bubble beside the character. Returns the function that stops this, and leaves the bubble where it is. */
export const keepBubblePlaced = (root: HTMLElement, screen: CharacterBubbleScreenKey): (() => void) | undefined => {
  const { full, centerPng, ...names } = CHARACTER_BUBBLE_SCREENS[screen];
  const frame = find(root, names.frame);
  const bubble = find(root, names.bubble);
  const panel = find(root, names.panel);
  if (!frame || !bubble || !panel) return undefined;
  const obstacles = [...document.querySelectorAll('.hud'), ...(full ? root.querySelectorAll('[data-panel]') : [])];

  const place = () => {
    const media = frame.querySelector<CharacterPictureOrVideo>('img, video');
    if (!media || !root.offsetWidth || !root.offsetHeight) return;
    const measure = measureFrom(root);
    bubble.dataset.characterBubble = 'true';
    bubble.dataset.placement = 'side';

    const room = {
      portrait: findPortrait(frame, media, measure(frame), centerPng),
      mask: findHead(media),
      rightLimit: full ? root.offsetWidth : measure(panel).left,
      rootHeight: root.offsetHeight,
      preferredWidth: Number.parseFloat(getComputedStyle(bubble).maxWidth) || bubble.offsetWidth,
      minWidth: Number.parseFloat(getComputedStyle(root).getPropertyValue('--bubble-min-width')) || 0,
      obstacles: obstacles.map(measure).filter(({ width, height }) => width > 0 && height > 0),
    };
    // The width comes first, because the height depends on how the text wraps.
    bubble.style.width = pixels(characterBubbleLayout({ ...room, bubbleHeight: 0 }).width);
    const bubbleHeight = bubble.offsetHeight || measure(bubble).height;
    const placed = characterBubbleLayout({ ...room, bubbleHeight });
    const parent = measure(bubble.offsetParent ?? bubble.parentElement ?? root);
    bubble.style.left = pixels(placed.left - parent.left);
    bubble.style.top = pixels(placed.top - parent.top);
  };

  // The bubble is placed in the next frame, because resizing it within a callback of `ResizeObserver` is an error.
  let nextFrame = 0;
  const placeSoon = () => {
    cancelAnimationFrame(nextFrame);
    nextFrame = requestAnimationFrame(place);
  };
  const sizes = new ResizeObserver(placeSoon);
  for (const element of [root, frame, panel, bubble, ...obstacles]) sizes.observe(element);
  const listening = new AbortController();
  for (const event of ['load', 'loadedmetadata', 'loadeddata', 'playing']) {
    // These events don't bubble. `capture` catches them on their way down to the picture.
    frame.addEventListener(event, placeSoon, { capture: true, signal: listening.signal });
  }
  // Placing the bubble at once would make the browser lay out the screen while it is still being built.
  placeSoon();
  return () => {
    cancelAnimationFrame(nextFrame);
    sizes.disconnect();
    listening.abort();
  };
};
