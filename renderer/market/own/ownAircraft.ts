/** Tells whether an aircraft of the company can be sold or its lease renewed, and computes its selling price. */
import { calcAircraftSellPrice, TOTAL_LIFE_HOURS } from '../../../rules/fleet/aircraftLifetimeAndSellPrice.ts';
import { isDispatchCrewLocked } from '../../../rules/fleet/aircraftStateAndDispatchChecks.ts';
import { isLeaseRenewable } from '../../../rules/fleet/lease.ts';
import { calcMaintenanceRemaining } from '../../../rules/fleet/maintenanceInterval.ts';
import { getMaintenanceKey } from '../../../rules/fleet/maintenancePriceByAircraftCategory.ts';
import type { CatalogueAircraft } from '../../../rules/records/aircraft.ts';
import { isAircraftCrewLocked, isAircraftOnAir } from '../../../rules/staff/aircraftAndCrewAvailability.ts';
import type { ServerMs } from '../../../rules/times.ts';
import type { MissionStore } from '../../state/missionStoreTypes.ts';
import type { OwnedAircraft } from '../../state/ownedAircraft.ts';
import type { TextKey } from '../../texts/texts.ts';

/** Returns the aircraft's life in hours. `left` is 0 even if the last flight took more than was left. */
export const remainingAndTotalLifeHours = ({ remaining_life_hours, max_life_hours, category }: OwnedAircraft) => ({
  left: Math.max(0, remaining_life_hours ?? 0),
  whole: max_life_hours ?? TOTAL_LIFE_HOURS[getMaintenanceKey(category)],
});

/** Returns what the server will pay for the aircraft, or null when the price of a new one isn't known. */
export const sellPriceOf = (
  aircraft: OwnedAircraft,
  type: Pick<CatalogueAircraft, 'price_new' | 'total_life_hours'> | null | undefined,
): number | null => {
  const { left, whole } = remainingAndTotalLifeHours(aircraft);
  if (!type || type.price_new <= 0) return null;
  return calcAircraftSellPrice(type.price_new, left, whole, type.total_life_hours ?? whole);
};

type PlayersMission = Pick<MissionStore, 'activeMission' | 'phase'>;

const isInMaintenance = ({ status, ai_status }: OwnedAircraft): boolean => status === '정비중' || ai_status === 'MAINTENANCE';

const isAway = (aircraft: OwnedAircraft, { activeMission, phase }: PlayersMission): TextKey | null => {
  if (aircraft.status === 'FERRY' || aircraft.status === 'DELIVERY') return 'mkt_status_in_transit';
  return isAircraftOnAir(aircraft, activeMission, phase) ? 'mkt_status_on_air' : null;
};

/**
 * Returns why the aircraft can't be sold or returned now, or null. Overdue maintenance is no obstacle for worn-out or leased
 * aircraft.
 */
export const sellObstacle = (aircraft: OwnedAircraft, mission: PlayersMission): TextKey | null => {
  const away = isAway(aircraft, mission);
  if (away) return away;
  // An aircraft that the player's mission needs can't be sold or returned, because the mission could never depart without it.
  if (isAircraftCrewLocked(aircraft.id, mission.activeMission, mission.phase)) return 'hgr_status_mission';
  if (isDispatchCrewLocked(aircraft)) return 'mkt_status_authorized';
  const { hobbs_hours, category, last_maintenance_at, lease_due_at, ai_status } = aircraft;
  const isOverdue = calcMaintenanceRemaining(hobbs_hours, category, last_maintenance_at).overdue;
  if (isOverdue && !lease_due_at && ai_status !== 'GROUNDED') return 'mkt_status_maint_required';
  return isInMaintenance(aircraft) ? 'hgr_status_maint' : null;
};

export const canRenewLease = (aircraft: OwnedAircraft, mission: PlayersMission, now: ServerMs): boolean =>
  isLeaseRenewable(aircraft, now) && !isInMaintenance(aircraft) && isAway(aircraft, mission) === null;
