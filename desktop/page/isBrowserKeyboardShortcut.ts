/** Decides which keys are shortcuts of the browser, and which belong to the page or edit the player's text. */

type KeyStroke = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'shiftKey' | 'altKey' | 'metaKey' | 'getModifierState'>;

/** Together with Ctrl, these keys use the clipboard, undo, select all, and move or delete by words. */
const editingKeys = ['a', 'c', 'v', 'x', 'y', 'z', 'insert', 'backspace', 'delete', 'arrowleft', 'arrowright', 'home', 'end'];
/** The keys that edit a text even when Ctrl and Shift are held together. */
const editingKeysWithShift = editingKeys.filter((key) => !['a', 'c', 'x', 'y', 'delete'].includes(key));

export const isBrowserKeyboardShortcut = (stroke: KeyStroke): boolean => {
  const key = stroke.key.toLowerCase();
  // Alt+F4 is left to the desktop, which closes the window.
  if (/^f([1-9]|1[0-2])$/.test(key)) return !(key === 'f4' && stroke.altKey);
  // Some keyboards have keys for the browser, such as "BrowserRefresh".
  if (key.startsWith('browser')) return true;
  // Shift+Escape opens the browser's task manager.
  if (key === 'escape' && stroke.shiftKey) return true;
  // On many keyboards AltGr types symbols such as "@", and counts as Ctrl and Alt together.
  if (stroke.getModifierState('AltGraph')) return false;
  if (stroke.ctrlKey || stroke.metaKey) return !(stroke.shiftKey ? editingKeysWithShift : editingKeys).includes(key);
  // Alt with one of these keys is a shortcut of the browser. With other keys, Alt types a symbol on some keyboards.
  return stroke.altKey && /^([a-z0-9]|alt|enter|home|arrow\w+)$/.test(key);
};
