import { Control, type Map as LeafletMap } from 'leaflet';
import { t } from '../texts/texts.ts';

/** Adds the zoom buttons, with titles in the player's language. */
export const addZoomButtons = (map: LeafletMap): void => {
  const buttons = new Control.Zoom({ zoomInTitle: t('map_zoom_in'), zoomOutTitle: t('map_zoom_out') }).addTo(map);
  for (const button of buttons.getContainer()?.querySelectorAll('a') ?? []) {
    // The map library creates the buttons as links, and the browser would show a link's address in a corner of the window.
    button.removeAttribute('href');
    button.tabIndex = 0;
    button.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      button.click();
    });
  }
};
