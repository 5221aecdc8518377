import { useState } from 'react';
import type { MapTileOption, MapTileTheme } from './baseLayers.ts';

interface Props {
  readonly options: readonly MapTileOption[];
  readonly chosen: MapTileTheme;
  readonly onChoose: (option: MapTileOption) => void;
}

/** Lets the player choose what a map is drawn on. */
export const BaseLayerPicker = ({ options, chosen, onChoose }: Props) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of the buttons inside.
    <div
      className="base-layers"
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || !isOpen) return;
        // Only the list closes, and not what the map stands in.
        event.stopPropagation();
        setIsOpen(false);
      }}
    >
      <button type="button" className="map-options" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        🗺 Map Options
      </button>
      {isOpen && (
        <ul className="panel">
          {options.map((option) => (
            <li key={option.key}>
              <button
                type="button"
                aria-pressed={option.key === chosen}
                onClick={() => {
                  setIsOpen(false);
                  onChoose(option);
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
