import { expect, test } from 'vitest';
import { addLayer, handleGoBackInput } from './layers.ts';

test('going back closes the visible dialog or menu that was opened last', () => {
  const left: string[] = [];
  const open = (name: string, isSeen = true) =>
    addLayer({ element: { checkVisibility: () => isSeen }, leave: () => void left.push(name) });
  const goBack = () => {
    handleGoBackInput('mouse');
    return left.splice(0);
  };
  const closeSettings = open('settings');
  const closeNews = open('news');
  open('a menu behind another screen', false);
  expect(goBack()).toEqual(['news']);
  // The settings close before the news, although the news was opened later.
  closeSettings();
  const closeLast = open('last');
  closeNews();
  expect(goBack()).toEqual(['last']);
  closeLast();
  expect(goBack()).toEqual([]);
});
