/** What a larger office asks for, and what it costs each week with all discounts. */
import type { AirportType } from '../records/airports.ts';
import { officeFeeMultiplier } from '../staff/playerPerks.ts';
import { officeWeeklyRent } from './officeLevels.ts';
import type { ReputationGrade } from './reputation.ts';

/** By the level to move into; lower ones ask for none. */
export const OFFICE_REPUTATION_REQUIREMENTS: Readonly<
  Partial<Record<number, { readonly grade: ReputationGrade; readonly score: number }>>
> = { 3: { grade: 'B', score: 40 }, 4: { grade: 'A', score: 80 }, 5: { grade: 'S', score: 90 } };

interface Tenant {
  readonly aircraftCount: number;
  readonly hubType: AirportType | null;
  readonly playerLevel: number;
  /** That skill of the HR staff in post, a fraction. */
  readonly h08: number;
}

/** Whole dollars. */
export const weeklyOfficeRent = (officeLevel: number, { aircraftCount, hubType, playerLevel, h08 }: Tenant): number =>
  Math.round(officeWeeklyRent(officeLevel, aircraftCount, hubType) * officeFeeMultiplier(playerLevel) * (1 - h08));
