/** Keeps the size of the window's content area from one run to the next. */
import { existsSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { Size } from '../../desktop/desktop.ts';
import { writeFileAtomicSync } from '../writeFileAtomic.ts';

export const smallestContentSize: Size = { width: 1366, height: 768 };

interface WindowState {
  loadWindowState(): Size;
  saveWindowState(bounds: Size): void;
}

export const createWindowSizeStorage = (userDataFolder: string): WindowState => {
  const file = path.join(userDataFolder, 'window-state.json');
  return {
    loadWindowState: () => {
      try {
        const stored: unknown = existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : null;
        return isSize(stored) ? atLeastSmallest(stored) : smallestContentSize;
      } catch (error) {
        console.error('[loadWindowState]', error);
        return smallestContentSize;
      }
    },
    saveWindowState: ({ width, height }) => {
      try {
        writeFileAtomicSync(file, JSON.stringify({ width, height }));
      } catch (error) {
        console.error('[saveWindowState]', error);
      }
    },
  };
};

const isSize = (value: unknown): value is Size =>
  typeof value === 'object' &&
  value !== null &&
  'width' in value &&
  'height' in value &&
  typeof value.width === 'number' &&
  typeof value.height === 'number';

const atLeastSmallest = ({ width, height }: Size): Size => ({
  width: Math.max(smallestContentSize.width, width),
  height: Math.max(smallestContentSize.height, height),
});
