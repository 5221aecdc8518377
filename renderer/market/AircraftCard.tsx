import type { CSSProperties, ReactNode } from 'react';
import { getMarketCategory } from '../../rules/market/aircraftForSale.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { t } from '../texts/texts.ts';
import { AircraftPicture } from './AircraftPicture.tsx';
import './aircraftCard.css';
import { toTintStyle } from '../looks/tintStyle.ts';
import { CAT_COLOR } from './aircraftCategories.ts';
import { aircraftKeyFigures } from './aircraftKeyFigures.ts';

interface Props {
  readonly aircraft: CatalogueAircraft;
  /** The highest value of each figure among the aircraft shown, from `highestFiguresAmongAircraft`. */
  readonly best: readonly number[];
  readonly onOpen: () => void;
  /** Shown beside the aircraft's name. */
  readonly badge?: ReactNode;
  /** The price, and for a used aircraft its condition. */
  readonly children: ReactNode;
}

/** Shows one aircraft on sale. All cards are built alike, so that the player can compare them at a glance. */
export const AircraftCard = ({ aircraft, best, onOpen, badge, children }: Props) => (
  <button
    type="button"
    className="aircraft-card"
    style={toTintStyle(CAT_COLOR[getMarketCategory(aircraft.category, aircraft.engine_count)])}
    onClick={onOpen}
  >
    <AircraftPicture aircraft={aircraft} />
    <span className="kind">
      <small>{aircraft.category}</small>
      <small>{aircraft.size}</small>
    </span>
    <strong>
      {aircraft.display_name}
      {badge}
    </strong>
    <span className="figures">
      {aircraftKeyFigures.map(({ label, of, write }, index) => {
        const value = of(aircraft);
        // Without the square root, the bars of all aircraft smaller than an airliner would be too short to see.
        const share = Math.sqrt(value / (best[index] ?? 1));
        return (
          <span key={label} style={{ '--share': share } as CSSProperties}>
            <small>{t(label)}</small>
            {value > 0 ? write(value) : '–'}
          </span>
        );
      })}
    </span>
    {children}
  </button>
);
