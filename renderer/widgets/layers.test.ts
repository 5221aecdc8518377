import { expect, test } from 'vitest';
import { addLayer, goBackBy } from './layers.ts';

test('the way back leaves what was opened last, as long as it can be seen', () => {
  const left: string[] = [];
  const open = (name: string, isSeen = true) =>
    addLayer({ element: { checkVisibility: () => isSeen }, leave: () => void left.push(name) });
  const goBack = () => {
    goBackBy('mouse');
    return left.splice(0);
  };
  const closeSettings = open('settings');
  const closeNews = open('news');
  open('a menu behind another screen', false);
  expect(goBack()).toEqual(['news']);
  // What lies beneath may go first.
  closeSettings();
  const closeLast = open('last');
  closeNews();
  expect(goBack()).toEqual(['last']);
  closeLast();
  expect(goBack()).toEqual([]);
});
