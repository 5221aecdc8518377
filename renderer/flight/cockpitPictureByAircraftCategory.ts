/** Chooses the picture of the cockpit by the aircraft's category and the time of day at the aircraft's position. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import { getLocalTimeOfDay } from '../weather/airportTime.ts';

type Cockpit = 'single' | 'multi' | 'jet' | 'airline';

/** The cockpit for each category of aircraft. Missions call some categories by other names than the aircraft catalogue does. */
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

/**
 * Returns the category whose cockpit is shown. On a check ride, this is the mission's category, because the player doesn't fly
 * the company's aircraft.
 */
export const pickCockpitSourceCategory = (
  { isCheckRide, aircraftCategory }: Pick<ActiveMission, 'isCheckRide' | 'aircraftCategory'>,
  ownCategory: string | undefined,
): string | undefined => (isCheckRide ? aircraftCategory : (ownCategory ?? aircraftCategory));

export interface PositionAndCountry {
  readonly country: string | null;
  readonly lat: number | null;
  readonly lon: number;
}

export const cockpitPicture = (category: string | undefined, { country, lat, lon }: PositionAndCountry): string =>
  `/images/bgimage/cockpit/${toCockpitCategory(category)}_${getLocalTimeOfDay(country, lat, lon)}.jpg`;
