/** Lists the player's own ratings. All but the first are earned with a check ride. */
import type { AircraftCategory } from '../records/aircraft.ts';
import type { PilotLicenceRating } from '../records/staff.ts';

export interface RatingDefinition {
  /** The rating's position in the order of ratings. 0 is the lowest. */
  readonly index: number;
  readonly name: PilotLicenceRating;
  /** The price of the check ride in dollars, paid once. */
  readonly fee: number;
  readonly requiredLevel: number;
  readonly categories: readonly AircraftCategory[];
}

const pistons: readonly AircraftCategory[] = ['Single Piston', 'Multi Piston', 'Turboprop'];

export const RATING_DEFS: readonly RatingDefinition[] = [
  { index: 0, name: 'Single', fee: 0, requiredLevel: 1, categories: ['Single Piston'] },
  { index: 1, name: 'Multi', fee: 5_000, requiredLevel: 5, categories: pistons },
  { index: 2, name: 'Jet', fee: 50_000, requiredLevel: 10, categories: [...pistons, 'Jet'] },
  { index: 3, name: 'Airliner', fee: 100_000, requiredLevel: 20, categories: [...pistons, 'Jet', 'Airliner'] },
  { index: 4, name: 'Heavy', fee: 1_000_000, requiredLevel: 25, categories: ['Airliner'] },
];
