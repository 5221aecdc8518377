/** The reputation that a larger office requires, and its weekly rent after all discounts. */
import type { AirportType } from '../records/airports.ts';
import { officeFeeMultiplier } from '../staff/playerLevelBonuses.ts';
import { officeWeeklyRent } from './officeLevels.ts';
import type { ReputationGrade } from './reputation.ts';

/** The reputation that each new level of the office requires. Levels that are missing here require none. */
export const OFFICE_REPUTATION_REQUIREMENTS: Readonly<
  Partial<Record<number, { readonly grade: ReputationGrade; readonly score: number }>>
> = { 3: { grade: 'B', score: 40 }, 4: { grade: 'A', score: 80 }, 5: { grade: 'S', score: 90 } };

interface Tenant {
  readonly aircraftCount: number;
  readonly hubType: AirportType | null;
  readonly playerLevel: number;
  /** The discount that the HR staff's skill H08 gives, as a fraction. */
  readonly h08: number;
}

/** Returns the rent after all discounts, in whole dollars. */
export const weeklyOfficeRent = (officeLevel: number, { aircraftCount, hubType, playerLevel, h08 }: Tenant): number =>
  Math.round(officeWeeklyRent(officeLevel, aircraftCount, hubType) * officeFeeMultiplier(playerLevel) * (1 - h08));
