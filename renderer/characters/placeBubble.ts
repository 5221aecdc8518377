/** Measures a screen and puts its speech bubble beside the character, for as long as the bubble shows. */
import { characterBubbleLayout, containedPortrait } from './bubbleLayout.ts';
import { CHARACTER_BUBBLE_SCREENS, type CharacterBubbleScreenKey } from './bubbleScreens.ts';
import { type CharacterMask, type CharacterMedia, captureCharacterMask } from './characterMask.ts';
import type { Rectangle } from './rectangle.ts';

const find = (root: ParentNode, selector: string): HTMLElement | null => root.querySelector<HTMLElement>(selector);

/** Drawn pixels for each layout pixel: a screen may be scaled as a whole. */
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

/** By source. To sample a picture is to decode all of it, which holds up the screen that is about to show. */
const masks = new Map<string, CharacterMask | null>();

/** Samples each source once, and again only while it was still loading. */
const findHead = (media: CharacterMedia): CharacterMask | null => {
  const source = media.currentSrc || media.src;
  const known = masks.get(source);
  if (known !== undefined) return known;
  const { mask, loading } = captureCharacterMask(media);
  if (!loading) masks.set(source, mask);
  return mask;
};

/** Where the picture or video itself is drawn in the frame. */
const findPortrait = (frame: HTMLElement, media: CharacterMedia, place: Rectangle, centerPng: boolean): Rectangle => {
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

/** Answers how to stop. The bubble then stays where it is. */
export const keepBubblePlaced = (root: HTMLElement, screen: CharacterBubbleScreenKey): (() => void) | undefined => {
  const { full, centerPng, ...names } = CHARACTER_BUBBLE_SCREENS[screen];
  const frame = find(root, names.frame);
  const bubble = find(root, names.bubble);
  const panel = find(root, names.panel);
  if (!frame || !bubble || !panel) return undefined;
  const obstacles = [...document.querySelectorAll('.hud'), ...(full ? root.querySelectorAll('[data-panel]') : [])];

  const place = () => {
    const media = frame.querySelector<CharacterMedia>('img, video');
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
    // The text wraps by the width, and the height follows.
    bubble.style.width = pixels(characterBubbleLayout({ ...room, bubbleHeight: 0 }).width);
    const bubbleHeight = bubble.offsetHeight || measure(bubble).height;
    const placed = characterBubbleLayout({ ...room, bubbleHeight });
    const parent = measure(bubble.offsetParent ?? bubble.parentElement ?? root);
    bubble.style.left = pixels(placed.left - parent.left);
    bubble.style.top = pixels(placed.top - parent.top);
  };

  // In the next frame: to resize the bubble while sizes are being reported is an error.
  let nextFrame = 0;
  const placeSoon = () => {
    cancelAnimationFrame(nextFrame);
    nextFrame = requestAnimationFrame(place);
  };
  const sizes = new ResizeObserver(placeSoon);
  for (const element of [root, frame, panel, bubble, ...obstacles]) sizes.observe(element);
  const listening = new AbortController();
  for (const event of ['load', 'loadedmetadata', 'loadeddata', 'playing']) {
    // Such events don't travel upwards, but they pass the frame on their way down.
    frame.addEventListener(event, placeSoon, { capture: true, signal: listening.signal });
  }
  // Not at once either: the screen around it would have to be laid out in the task that builds it.
  placeSoon();
  return () => {
    cancelAnimationFrame(nextFrame);
    sizes.disconnect();
    listening.abort();
  };
};
