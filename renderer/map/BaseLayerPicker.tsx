import { useEffect, useRef, useState } from 'react';
import { useLayer } from '../widgets/layers.ts';
import { createMapBaseLayer, type MapTileOption, normalizeMapTileTheme, saveMapTileTheme } from './baseLayers.ts';
import type { GameMap } from './gameMap.ts';

interface Props {
  readonly map: GameMap | null;
  readonly options: readonly [MapTileOption, ...MapTileOption[]];
}

/** Draws the base layer of a map, and lets the player choose another one. */
export const BaseLayerPicker = ({ map, options }: Props) => {
  const [chosen, setChosen] = useState(() => {
    const theme = normalizeMapTileTheme();
    return options.find(({ key }) => key === theme) ?? options[0];
  });
  const [isOpen, setIsOpen] = useState(false);
  const opener = useRef<HTMLButtonElement>(null);
  const close = () => {
    setIsOpen(false);
    opener.current?.focus();
  };
  useLayer(opener, close, isOpen);
  useEffect(() => {
    if (!map) return;
    const layer = createMapBaseLayer(chosen);
    void layer.addTo(map);
    return layer.remove;
  }, [map, chosen]);
  useEffect(() => map?.on('click', () => setIsOpen(false)).unsubscribe, [map]);
  return (
    <div className="base-layers">
      <button ref={opener} type="button" className="map-options" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        🗺 Map Options
      </button>
      {isOpen && (
        <ul className="panel">
          {options.map((option) => (
            <li key={option.key}>
              <button
                type="button"
                aria-pressed={option.key === chosen.key}
                onClick={() => {
                  close();
                  saveMapTileTheme(option.key);
                  // Copying the option makes React load the layer again even if it was already chosen, in case its tiles have
                  // failed to load.
                  setChosen({ ...option });
                }}
              >
                {option.label}
              </button>
            </li>
          ))}
        </ul>
      )}
    </div>
  );
};
