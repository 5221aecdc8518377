import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { AircraftPicture } from './AircraftPicture.tsx';
import './aircraftShowcase.css';

interface Props {
  readonly aircraft: CatalogueAircraft;
  /** The translated word for "new" or "used". */
  readonly origin: string;
}

/** Shows a large picture of an aircraft on the apron at dusk, with its name and kind. */
export const AircraftShowcase = ({ aircraft, origin }: Props) => (
  <header className="showcase">
    <AircraftPicture aircraft={aircraft} />
    <h2>
      {aircraft.display_name}
      <small>
        {aircraft.manufacturer} · {aircraft.category} · <span>{aircraft.size}</span> · {origin}
      </small>
    </h2>
  </header>
);
