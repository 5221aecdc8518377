/** Stores the plan by which an aircraft's crew searches for its next mission, and adapts it to what happens to the aircraft. */
import type { Database } from 'better-sqlite3';
import { parseAiSearch } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { AiSearchPlan } from '../../rules/records/autonomousMissions.ts';

/**
 * Returns a string that changes when the crew's search has to begin again, for example because the aircraft has another pilot.
 * Stored plans contain this string, so a new format would make all of them outdated.
 */
export const aiSearchContext = (db: Database, aircraftId: number): string =>
  JSON.stringify([
    db.prepare('SELECT server_instance_id, aircraft_id FROM owned_aircraft WHERE id = ?').get(aircraftId),
    db
      .prepare(
        `SELECT hired_id, server_instance_id, pilot_slot, current_rating FROM hired_employees
         WHERE role = 'PILOT' AND assigned_aircraft_id = ? ORDER BY hired_id`,
      )
      .all(aircraftId),
    db.prepare('SELECT icao FROM hubs ORDER BY icao').all(),
    db.prepare('SELECT 1 FROM user_status WHERE id = 1 AND assigned_aircraft_id = ?').get(aircraftId) !== undefined,
  ]);

export const readAiSearch = (db: Database, aircraftId: number): AiSearchPlan | null =>
  parseAiSearch(
    db.prepare<[number], string | null>('SELECT ai_search_json FROM owned_aircraft WHERE id = ?').pluck().get(aircraftId),
  );

export const writeAiSearch = (db: Database, aircraftId: number, plan: AiSearchPlan | null): void => {
  db.prepare('UPDATE owned_aircraft SET ai_search_json = ? WHERE id = ?').run(plan && JSON.stringify(plan), aircraftId);
};

/** Whether the crew flies to this airport for its next mission. Any other ferry was ordered by the player. */
export const isFerryToNextMission = (db: Database, aircraftId: number, icao: string): boolean => {
  const plan = readAiSearch(db, aircraftId);
  return plan?.phase === 'ferry' && plan.candidate?.departure === icao;
};

/**
 * Adapts all stored plans to the current state of their aircraft. `isPending` returns whether there is an open request to start a
 * mission with the aircraft, or to move the aircraft. A planned return to the hub is given up only if `isPending` returns false.
 */
export const reconcileAiSearchPlans = (db: Database, isPending?: (aircraft: OwnedAircraftRow) => boolean): void => {
  const searching = db.prepare<[], OwnedAircraftRow>('SELECT * FROM owned_aircraft WHERE ai_search_json IS NOT NULL').all();
  for (const aircraft of searching) {
    const plan = parseAiSearch(aircraft.ai_search_json);
    if (plan) adaptPlanToAircraft(db, aircraft, plan, isPending);
  }
};

const adaptPlanToAircraft = (
  db: Database,
  aircraft: OwnedAircraftRow,
  plan: AiSearchPlan,
  isPending?: (aircraft: OwnedAircraftRow) => boolean,
): void => {
  const { id, parked_icao: place } = aircraft;
  const isParked = !aircraft.transit_to_icao;
  const hasStarted = db.prepare("SELECT 1 FROM ai_missions WHERE aircraft_own_id = ? AND status = 'ACTIVE'").get(id);
  if (hasStarted) {
    writeAiSearch(db, id, null);
  } else if (plan.phase === 'hub_move') {
    if (!isParked || (plan.hubDestination && place === plan.hubDestination)) {
      writeAiSearch(db, id, null);
      if (isParked) changeState(db, id, 'IDLE', 'AWAITING_APPROVAL');
    } else if (isPending && !isPending(aircraft)) {
      writeAiSearch(db, id, { ...plan, phase: 'waiting' });
    }
  } else if (plan.phase === 'ferry' && isParked && place === plan.candidate?.departure && place !== plan.origin) {
    const isCrewElsewhere = db.prepare(
      "SELECT 1 FROM hired_employees WHERE role = 'PILOT' AND assigned_aircraft_id = ? AND location_icao <> ?",
    );
    if (plan.context !== aiSearchContext(db, id) || isCrewElsewhere.get(id, place)) return;
    writeAiSearch(db, id, { ...plan, phase: 'ready' });
    const isFit = (aircraft.remaining_life_hours ?? 1) > 0 && !aircraft.hub_move_reserved && aircraft.status !== '정비중';
    // The player approved this mission before the ferry, so the aircraft doesn't wait for another approval.
    if (isFit) changeState(db, id, 'AWAITING_APPROVAL', 'IDLE');
  }
};

const changeState = (db: Database, id: number, from: OwnedAircraftRow['ai_status'], to: OwnedAircraftRow['ai_status']): void => {
  db.prepare('UPDATE owned_aircraft SET ai_status = ? WHERE id = ? AND ai_status = ?').run(to, id, from);
};
