/** Tells the browser's shortcuts from the keys that belong to the page and to the player's texts. */

type KeyStroke = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'shiftKey' | 'altKey' | 'metaKey' | 'getModifierState'>;

/** Clipboard, undo and select all, and moving and deleting by words. */
const editingKeys = ['a', 'c', 'v', 'x', 'y', 'z', 'insert', 'backspace', 'delete', 'arrowleft', 'arrowright', 'home', 'end'];
/** Those whose meaning with Shift is still one of editing. */
const editingKeysWithShift = editingKeys.filter((key) => !['a', 'c', 'x', 'y', 'delete'].includes(key));

export const isBrowserShortcut = (stroke: KeyStroke): boolean => {
  const key = stroke.key.toLowerCase();
  // Closing the window is the desktop's.
  if (/^f([1-9]|1[0-2])$/.test(key)) return !(key === 'f4' && stroke.altKey);
  // Keys of their own on some keyboards: "BrowserRefresh", "BrowserHome".
  if (key.startsWith('browser')) return true;
  // Opens the browser's task manager.
  if (key === 'escape' && stroke.shiftKey) return true;
  // On many keyboards this key types signs such as "@", and counts as Ctrl and Alt together.
  if (stroke.getModifierState('AltGraph')) return false;
  if (stroke.ctrlKey || stroke.metaKey) return !(stroke.shiftKey ? editingKeysWithShift : editingKeys).includes(key);
  // Alt with another sign types on some keyboards.
  return stroke.altKey && /^([a-z0-9]|alt|enter|home|arrow\w+)$/.test(key);
};
