/**
 * Finds faults that a player would see at once: missing pictures, and texts that are wider than their button, panel or dialog.
 */
import type { Page } from 'playwright-core';

export const findVisibleFaults = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const missing = [...document.images]
      .filter((image) => image.checkVisibility() && image.complete && image.naturalWidth === 0)
      .map((image) => `missing: ${image.src}`);

    const cut: string[] = [];
    const texts = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT);
    for (let text = texts.nextNode(); text; text = texts.nextNode()) {
      const { parentElement: element, textContent } = text;
      if (!element?.checkVisibility({ checkOpacity: true }) || !textContent?.trim()) continue;
      // Texts that end in an ellipsis are meant to be cut off.
      if (getComputedStyle(element).textOverflow === 'ellipsis') continue;
      const range = document.createRange();
      range.selectNodeContents(text);
      const { left, right, width } = range.getBoundingClientRect();
      const place = (element.closest('button, .panel, dialog') ?? document.body).getBoundingClientRect();
      if (width > 0 && (left < place.left - 1 || right > place.right + 1)) cut.push(`sticks out: ${textContent}`);
    }
    return [...missing, ...cut];
  });
