import type { IControl } from 'maplibre-gl';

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

/** Names the makers of the map. A click on a name opens the web page that belongs to it. */
export const createAttribution = (): IControl => {
  const names = document.createElement('div');
  names.className = 'maplibregl-ctrl attribution';
  names.addEventListener('click', ({ target }) => {
    const button = target instanceof Element ? target.closest<HTMLElement>('[data-address]') : null;
    if (button) open(button.dataset.address);
  });
  return {
    onAdd: (map) => {
      map.on('sourcedata', ({ sourceDataType, source }) => {
        // The source of the game's own lines and dots has no makers, and changes all the time.
        if (sourceDataType !== 'metadata' || source.type === 'geojson') return;
        const sources = Object.keys(map.getStyle()?.sources ?? {}).map((id) => map.getSource(id)?.attribution ?? '');
        names.innerHTML = [...new Set(sources.filter(Boolean).map(safeAttribution))].join(' | ');
      });
      return names;
    },
    onRemove: () => names.remove(),
  };
};
