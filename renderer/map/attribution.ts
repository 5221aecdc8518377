const safeTag = (tag: string): string => {
  const address = /^<a\s/i.test(tag) && /\shref="(https:\/\/[^"<>]+)"/i.exec(tag)?.[1];
  // This is a button and no link, because the browser would show the link's address in a corner of the window.
  if (address) return `<button type="button" data-address="${address}">`;
  return tag.toLowerCase() === '</a>' ? '</button>' : '';
};

/**
 * Removes all HTML from the map's attribution, except links, which become buttons. The attribution comes from a server, and the
 * map would show it as HTML.
 */
export const safeAttribution = (html: string): string => html.replace(/<[^>]*>?/g, safeTag);

/**
 * When the player clicks on a name in the map's attribution, opens the web page that belongs to the name. `names` is the element
 * that holds the attribution.
 */
export const makeAttributionClickable = (names: HTMLElement): void =>
  names.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest<HTMLElement>('[data-address]') : null;
    if (button) open(button.dataset.address);
  });
