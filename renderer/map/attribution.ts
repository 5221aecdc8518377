const safeTag = (tag: string): string => {
  const address = /^<a\s/i.test(tag) && /\shref="(https:\/\/[^"<>]+)"/i.exec(tag)?.[1];
  // No link: the browser shows the address of one in a corner of the window.
  if (address) return `<button type="button" data-address="${address}">`;
  return tag.toLowerCase() === '</a>' ? '</button>' : '';
};

/** The map takes the names of its makers for HTML, and they come from its server: of that, words and links stay. */
export const safeAttribution = (html: string): string => html.replace(/<[^>]*>?/g, safeTag);

/** `names`: the element around them. */
export const openAttributedPages = (names: HTMLElement): void =>
  names.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest<HTMLElement>('[data-address]') : null;
    if (button) open(button.dataset.address);
  });
