/** Whether the company may settle where the player is. */
import type { AircraftCategory, OwnedAircraftRow } from '../records/aircraft.ts';
import type { AirportType } from '../records/airports.ts';
import { getHubTransferCost, type HubTransferCost } from './hubTransfer.ts';

/** Where aircraft of each category can be based. */
const CATEGORY_ALLOWED: Readonly<Record<AircraftCategory, readonly AirportType[]>> = {
  'Single Piston': ['small_airport', 'medium_airport'],
  'Multi Piston': ['small_airport', 'medium_airport'],
  Turboprop: ['small_airport', 'medium_airport', 'large_airport'],
  Jet: ['medium_airport', 'large_airport'],
  Airliner: ['medium_airport', 'large_airport'],
};

type BasedAircraft = Pick<OwnedAircraftRow, 'category' | 'status' | 'ai_status'>;

export interface HubWish {
  readonly fleet: readonly BasedAircraft[];
  readonly hubIcao: string | null;
  readonly currentIcao: string;
  /** Undefined until the airport is known. */
  readonly hubType: AirportType | undefined;
  readonly currentType: AirportType | undefined;
  readonly officeLevel: number;
  readonly hubTransferUsed: boolean;
  readonly balance: number;
}

export interface HubOutlook {
  readonly isAlreadyHub: boolean;
  /** Some aircraft of the company can be based here. */
  readonly hasEligible: boolean;
  /** Only piston aircraft, and a large airport. */
  readonly isLargeBlocked: boolean;
  readonly transfer: HubTransferCost;
  readonly isEligible: boolean;
  readonly maintenanceCount: number;
  /** Eligible, affordable, and nothing in the workshop. */
  readonly canDesignate: boolean;
}

const isPiston = ({ category }: BasedAircraft): boolean => category === 'Single Piston' || category === 'Multi Piston';

export const findHubOutlook = (wish: HubWish): HubOutlook => {
  const { fleet, hubIcao, hubType, currentType, balance } = wish;
  const isAlreadyHub = hubIcao === wish.currentIcao;
  // The save may hold categories that the company can't buy any more.
  const hasEligible = fleet.some(({ category }) => CATEGORY_ALLOWED[category]?.includes(currentType ?? 'small_airport'));
  const isLargeBlocked = currentType === 'large_airport' && fleet.length > 0 && fleet.every(isPiston);
  const transfer =
    hubIcao && hubType && currentType
      ? getHubTransferCost(hubType, currentType, wish.officeLevel, wish.hubTransferUsed)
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
