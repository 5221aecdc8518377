/** What the pilot sees around him: by the kind of aircraft, and by the time of day where he is. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import { getLocalTimeOfDay } from '../weather/airportTime.ts';

type Cockpit = 'single' | 'multi' | 'jet' | 'airline';

/** Categories of the catalogue and classes of missions. */
const COCKPIT_CATEGORY_MAP: Readonly<Record<string, Cockpit>> = {
  'Single Piston': 'single',
  'Multi Piston': 'multi',
  Turboprop: 'multi',
  Jet: 'jet',
  Airliner: 'airline',
  Single: 'single',
  Multi: 'multi',
};

const toCockpitCategory = (category: string | null | undefined): Cockpit => COCKPIT_CATEGORY_MAP[category ?? ''] ?? 'single';

/** A check ride isn't flown in the company's aircraft. */
export const pickCockpitSourceCategory = (
  { isCheckRide, aircraftCategory }: Pick<ActiveMission, 'isCheckRide' | 'aircraftCategory'>,
  ownCategory: string | undefined,
): string | undefined => (isCheckRide ? aircraftCategory : (ownCategory ?? aircraftCategory));

export interface Whereabouts {
  readonly country: string | null;
  readonly lat: number | null;
  readonly lon: number;
}

export const cockpitPicture = (category: string | undefined, { country, lat, lon }: Whereabouts): string =>
  `/images/bgimage/cockpit/${toCockpitCategory(category)}_${getLocalTimeOfDay(country, lat, lon)}.jpg`;
