import { expect, test } from 'vitest';
import { formatForXmessage } from './nativeMessageBox.ts';

test("a message box that can't break lines or show curly quotation marks still shows the whole text", () => {
  const file = `/home/${'long'.repeat(25)}/game_state.db`;
  const text = `The file “save” can’t be read at the moment, so the game will close. Please start it again.\n${file}`;
  const lines = formatForXmessage(text).split('\n');
  expect(lines[0]).toBe('The file "save" can\'t be read at the moment, so the game will close. Please');
  expect(Math.max(...lines.map(({ length }) => length))).toBeLessThanOrEqual(80);
  expect(lines.slice(2).join('')).toBe(file);
});
