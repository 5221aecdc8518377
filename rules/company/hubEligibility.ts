/** Decides whether the company can have its hub at the airport where the player is. */
import type { AircraftCategory, OwnedAircraftRow } from '../records/aircraft.ts';
import type { AirportType } from '../records/airports.ts';
import { getHubTransferCost, type HubAirportChangeCost } from './hubAirportChangeCost.ts';

/** The types of airport at which an aircraft of each category can be based. */
const CATEGORY_ALLOWED: Readonly<Record<AircraftCategory, readonly AirportType[]>> = {
  'Single Piston': ['small_airport', 'medium_airport'],
  'Multi Piston': ['small_airport', 'medium_airport'],
  Turboprop: ['small_airport', 'medium_airport', 'large_airport'],
  Jet: ['medium_airport', 'large_airport'],
  Airliner: ['medium_airport', 'large_airport'],
};

type BasedAircraft = Pick<OwnedAircraftRow, 'category' | 'status' | 'ai_status'>;

export interface HubSituation {
  readonly fleet: readonly BasedAircraft[];
  readonly hubIcao: string | null;
  readonly currentIcao: string;
  /** The type of the current hub's airport. Undefined without a hub, and until the type is known. */
  readonly hubType: AirportType | undefined;
  readonly currentType: AirportType | undefined;
  readonly officeLevel: number;
  readonly hubTransferUsed: boolean;
  readonly balance: number;
}

export interface HubEligibility {
  readonly isAlreadyHub: boolean;
  /** Whether any aircraft of the company can be based at the player's airport. */
  readonly hasEligible: boolean;
  /** Whether the airport is a large one, but the company has only piston aircraft. */
  readonly isLargeBlocked: boolean;
  readonly transfer: HubAirportChangeCost;
  readonly isEligible: boolean;
  readonly maintenanceCount: number;
  /**
   * Whether the company can have its hub at the player's airport now. If it already has a hub elsewhere, it also needs enough
   * money for the move, and can't have any aircraft in maintenance.
   */
  readonly canDesignate: boolean;
}

const isPiston = ({ category }: BasedAircraft): boolean => category === 'Single Piston' || category === 'Multi Piston';

export const checkHubEligibility = (situation: HubSituation): HubEligibility => {
  const { fleet, hubIcao, hubType, currentType, balance } = situation;
  const isAlreadyHub = hubIcao === situation.currentIcao;
  // An old save can contain aircraft of a category that isn't in `CATEGORY_ALLOWED`.
  const hasEligible = fleet.some(({ category }) => CATEGORY_ALLOWED[category]?.includes(currentType ?? 'small_airport'));
  const isLargeBlocked = currentType === 'large_airport' && fleet.length > 0 && fleet.every(isPiston);
  const transfer =
    hubIcao && hubType && currentType
      ? getHubTransferCost(hubType, currentType, situation.officeLevel, situation.hubTransferUsed)
      : { amount: 0, isRefund: false, isFree: true };
  const isEligible =
    !isAlreadyHub && hasEligible && !isLargeBlocked && currentType !== undefined && (!hubIcao || hubType !== undefined);
  const maintenanceCount = fleet.filter(({ status, ai_status }) => status === '정비중' || ai_status === 'MAINTENANCE').length;
  const isAffordable = transfer.isRefund || transfer.isFree || balance >= transfer.amount;
  return {
    isAlreadyHub,
    hasEligible,
    isLargeBlocked,
    transfer,
    isEligible,
    maintenanceCount,
    canDesignate: isEligible && (!hubIcao || (maintenanceCount === 0 && isAffordable)),
  };
};
