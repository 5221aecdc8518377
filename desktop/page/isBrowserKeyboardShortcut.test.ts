import { expect, test } from 'vitest';
import { isBrowserKeyboardShortcut } from './isBrowserKeyboardShortcut.ts';

const press = (keys: string) => {
  const held = keys.split('+');
  const key = held.pop() ?? '';
  return isBrowserKeyboardShortcut({
    key,
    ctrlKey: held.includes('Ctrl'),
    shiftKey: held.includes('Shift'),
    altKey: held.includes('Alt'),
    metaKey: false,
    getModifierState: (name) => held.includes(name),
  });
};

test.each([
  { whose: 'browser', keys: ['F5', 'F12', 'Shift+F10', 'Ctrl+F4', 'Ctrl+r', 'Ctrl+Shift+I', 'Ctrl+Shift+C', 'Ctrl+p', 'Ctrl+0'] },
  { whose: 'browser', keys: ['BrowserRefresh', 'BrowserBack', 'Shift+Escape'] },
  { whose: 'browser', keys: ['Ctrl+Tab', 'Ctrl+Shift+Delete', 'Alt+Alt', 'Alt+ArrowLeft', 'Alt+d', 'Alt+Shift+I'] },
  {
    whose: 'page',
    keys: ['c', 'F', 'F13', 'Enter', 'Tab', 'Escape', 'Ctrl+c', 'Ctrl+V', 'Ctrl+Shift+V', 'Ctrl+Shift+Z', 'Ctrl+a'],
  },
  {
    whose: 'page',
    keys: ['Ctrl+ArrowLeft', 'Ctrl+Shift+ArrowLeft', 'Ctrl+Backspace', 'Alt+F4', 'Alt+ ', 'Ctrl+Alt+AltGraph+q'],
  },
])(
  "the game blocks the browser's shortcuts, but no keys that the page uses (keys: $keys, used by: the $whose)",
  ({ whose, keys }) => {
    expect(keys.filter((key) => press(key) !== (whose === 'browser'))).toEqual([]);
  },
);
