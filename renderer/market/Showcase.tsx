import type { ReactNode } from 'react';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { AircraftPicture } from './AircraftPicture.tsx';
import './showcase.css';

interface Props {
  readonly aircraft: CatalogueAircraft;
  /** Beside its maker. */
  readonly children?: ReactNode;
}

/** The aircraft on the apron at dusk, as large as it can be. */
export const Showcase = ({ aircraft, children }: Props) => (
  <header className="showcase">
    <AircraftPicture aircraft={aircraft} />
    <h2>
      {aircraft.display_name}
      <small>
        {aircraft.manufacturer} {children}
      </small>
    </h2>
  </header>
);
