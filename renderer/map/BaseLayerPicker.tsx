import { useRef, useState } from 'react';
import type { MapTileOption, MapTileTheme } from './baseLayers.ts';

interface Props {
  readonly options: readonly MapTileOption[];
  readonly chosen: MapTileTheme;
  readonly onChoose: (option: MapTileOption) => void;
}

/** Lets the player choose what a map is drawn on. */
export const BaseLayerPicker = ({ options, chosen, onChoose }: Props) => {
  const [isOpen, setIsOpen] = useState(false);
  const opener = useRef<HTMLButtonElement>(null);
  const close = () => {
    setIsOpen(false);
    opener.current?.focus();
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of the buttons inside.
    <div
      className="base-layers"
      onKeyDown={(event) => {
        if (event.key !== 'Escape' || !isOpen) return;
        // Only the list closes, and not what the map stands in.
        event.stopPropagation();
        close();
      }}
    >
      <button ref={opener} type="button" className="map-options" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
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
                  close();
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
