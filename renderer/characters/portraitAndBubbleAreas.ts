/** Finds the place for a character's speech bubble: to the right of the head, and clear of the panels. */
import type { CharacterMask } from './characterSilhouette.ts';
import { clamp, type Rectangle, rectOverlap } from './speechBubbleGeometry.ts';

const gap = 12;
/** The distance from the bubble's top to the tip of its tail. */
const tailTop = 22;

/** Returns the area that a picture fills in its box, if it keeps its proportions and touches the box's lower edge. */
export const containedPortrait = (box: Rectangle, naturalWidth: number, naturalHeight: number, centred: boolean): Rectangle => {
  const isSize = (length: number): boolean => Number.isFinite(length) && length > 0;
  if (!isSize(naturalWidth) || !isSize(naturalHeight)) return box;
  const scale = Math.min(box.width / naturalWidth, box.height / naturalHeight);
  const width = naturalWidth * scale;
  const height = naturalHeight * scale;
  return { left: box.left + (centred ? (box.width - width) / 2 : 0), top: box.top + box.height - height, width, height };
};

interface Point {
  readonly x: number;
  readonly y: number;
}

/**
 * Returns the point for the bubble's tail: on the right edge of the head, a little below the top. Without a mask of the picture,
 * the point is estimated.
 */
export const characterBubbleAnchor = (portrait: Rectangle, mask: CharacterMask | null): Point => {
  const top = mask?.rows.findIndex((row) => row !== 0) ?? -1;
  if (!mask || top < 0) return { x: portrait.left + 0.7 * portrait.width, y: portrait.top + 0.12 * portrait.height };
  const row = Math.min(mask.height - 1, top + Math.round(mask.height * 0.08));
  const rightEdge = 32 - Math.clz32(mask.rows[row] || (mask.rows[top] ?? 0));
  return {
    x: portrait.left + (rightEdge * portrait.width) / mask.width,
    y: portrait.top + ((row + 0.5) * portrait.height) / mask.height,
  };
};

export interface BubbleLayoutInput {
  readonly portrait: Rectangle;
  readonly mask?: CharacterMask | null;
  /** The left edge of the free part of the screen, if something stands left of the character. */
  readonly leftLimit?: number;
  readonly rightLimit: number;
  readonly rootHeight: number;
  readonly preferredWidth: number;
  readonly minWidth: number;
  readonly bubbleHeight: number;
  readonly obstacles?: readonly Rectangle[];
}

export const characterBubbleLayout = (room: BubbleLayoutInput): Omit<Rectangle, 'height'> => {
  const { portrait, mask = null, leftLimit = 0, rightLimit, rootHeight, preferredWidth, minWidth, bubbleHeight } = room;
  const anchor = characterBubbleAnchor(portrait, mask);
  const available = Math.max(0, rightLimit - leftLimit - 2 * gap);
  const width = Math.min(available, preferredWidth, Math.max(minWidth, rightLimit - anchor.x - 2 * gap));
  const left = clamp(anchor.x + gap, leftLimit + gap, rightLimit - gap - width);

  const isBeside = (other: Rectangle): boolean => other.left < left + width + gap && other.left + other.width > left - gap;
  const blockers = (room.obstacles ?? []).filter(isBeside);
  const preferred = anchor.y - tailTop;
  const candidates = [preferred, ...blockers.flatMap(({ top, height }) => [top - gap - bubbleHeight, top + height + gap])];

  const rate = (wanted: number) => {
    const top = clamp(wanted, gap, rootHeight - gap - bubbleHeight);
    const bubble = { left, top, width, height: bubbleHeight };
    const covered = blockers.reduce((sum, blocker) => sum + rectOverlap(bubble, blocker), 0);
    return { top, covered, distance: Math.abs(top - preferred) };
  };
  // Of several equally good positions, the first one is taken.
  const best = candidates.map(rate).reduce((best, next) => {
    const isBetter = next.covered < best.covered || (next.covered === best.covered && next.distance < best.distance);
    return isBetter ? next : best;
  });
  return { left, top: best.top, width };
};
