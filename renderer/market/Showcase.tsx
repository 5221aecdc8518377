import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { AircraftPicture } from './AircraftPicture.tsx';
import './showcase.css';

interface Props {
  readonly aircraft: CatalogueAircraft;
  /** New or used. */
  readonly origin: string;
}

/** The aircraft on the apron at dusk, as large as it can be. */
export const Showcase = ({ aircraft, origin }: Props) => (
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
