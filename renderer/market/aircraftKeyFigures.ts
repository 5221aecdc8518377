/** The few figures that every aircraft card shows, always in the same order. */
import { hasCargoCapacity, hasPassengerCapacity } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { CatalogueAircraft } from '../../rules/records/aircraft.ts';
import { formatNumber } from '../texts/amounts.ts';
import type { TextKey } from '../texts/texts.ts';

type Measured = Pick<
  CatalogueAircraft,
  'range_nm' | 'cruise_speed_kts' | 'pax_capable' | 'max_pax' | 'cargo_capable' | 'cargo_capacity_kg'
>;

interface Figure {
  readonly label: TextKey;
  /** Returns the value, or 0 when the aircraft has none, such as the passengers of a cargo aircraft. */
  readonly of: (aircraft: Measured) => number;
  readonly write: (value: number) => string;
}

export const formatCargo = (kilograms: number): string =>
  kilograms >= 1000 ? `${(kilograms / 1000).toFixed(1)} t` : `${kilograms} kg`;

export const aircraftKeyFigures: readonly Figure[] = [
  { label: 'mkt_spec_range', of: ({ range_nm }) => range_nm ?? 0, write: (value) => `${formatNumber(value)} nm` },
  { label: 'mkt_spec_speed', of: ({ cruise_speed_kts }) => cruise_speed_kts ?? 0, write: (value) => `${value} kts` },
  { label: 'mkt_spec_pax', of: (type) => (hasPassengerCapacity(type) ? (type.max_pax ?? 0) : 0), write: String },
  {
    label: 'mkt_spec_cargo',
    of: (type) => (hasCargoCapacity(type) ? (type.cargo_capacity_kg ?? 0) : 0),
    write: formatCargo,
  },
];

/** Returns the highest value of each figure among the aircraft shown. The bars on the cards are relative to these values. */
export const highestFiguresAmongAircraft = (shown: readonly Measured[]): readonly number[] =>
  aircraftKeyFigures.map(({ of }) => Math.max(1, ...shown.map(of)));
