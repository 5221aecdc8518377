/** Reads, stores and removes the current check ride: its status, and the mission that is flown for it. */
import type { Database } from 'better-sqlite3';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { checkRideStatusShape } from '../../rules/records/missionShapes.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { parseAndCheckJson } from '../../rules/valueShapes.ts';
import { clearStoredMission, readLocalActiveMission } from './storedMission.ts';

/** Returns the offer token of the current check ride, or null when there is none. `stored` is the check ride's status as JSON. */
export const checkRideStatusToken = (stored: string | null): string | null => {
  return parseAndCheckJson(stored, checkRideStatusShape)?.mission.offerToken ?? null;
};

const readCheckRideStatus = (db: Database): string | null =>
  db.prepare<[], string | null>('SELECT check_ride_status FROM user_status WHERE id = 1').pluck().get() ?? null;

/** Whether this mission belongs to the current check ride. */
export const isCurrentCheckRide = (db: Database, { token }: ActiveMission): boolean =>
  Boolean(token) && checkRideStatusToken(readCheckRideStatus(db)) === token;

/**
 * Removes the ids of aircraft and crew from a check ride's mission, because the company's aircraft and crews don't fly check
 * rides.
 */
export const withoutCheckRideAircraft = (mission: ActiveMission): ActiveMission => {
  if (!mission.isCheckRide) return mission;
  const { selectedAircraftId, captainHiredId, copilotHiredId, crewSnapshot, ...checkRide } = mission;
  return checkRide;
};

export const storeCheckRideStatus = (db: Database, status: CheckRideStatus): void => {
  db.prepare('UPDATE user_status SET check_ride_status = ? WHERE id = 1').run(JSON.stringify(status));
};

/** Removes the check ride's mission and status from the save. Returns false when neither of them belongs to this check ride. */
export const endStoredCheckRide = (db: Database, offerToken: string): boolean => {
  const end = db.transaction(() => {
    const mission = readLocalActiveMission(db);
    const isItsMission = mission?.isCheckRide === true && mission.token === offerToken;
    if (isItsMission) clearStoredMission(db);

    const isItsStatus = checkRideStatusToken(readCheckRideStatus(db)) === offerToken;
    if (isItsStatus) db.exec('UPDATE user_status SET check_ride_status = NULL WHERE id = 1');
    return isItsMission || isItsStatus;
  });
  return end.immediate();
};
