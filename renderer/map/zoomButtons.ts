import { Control, type Map as LeafletMap } from 'leaflet';
import { t } from '../texts/texts.ts';

/** In the player's language. */
export const addZoomButtons = (map: LeafletMap): void => {
  const buttons = new Control.Zoom({ zoomInTitle: t('map_zoom_in'), zoomOutTitle: t('map_zoom_out') }).addTo(map);
  for (const button of buttons.getContainer()?.querySelectorAll('a') ?? []) {
    // The library makes them links, whose address the browser shows in a corner of the window.
    button.removeAttribute('href');
    button.tabIndex = 0;
    button.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      button.click();
    });
  }
};
