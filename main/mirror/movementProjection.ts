/** Reads from the save what the page gets after each change: player, company, fleet, staff and missions. */
import { randomUUID } from 'node:crypto';
import type { Database } from 'better-sqlite3';
import type { ReferenceQueries } from '../../reference/referenceQueries.ts';
import type { MovementProjection } from '../../rules/records/movement.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';
import { readActiveMissions } from '../save/aiMissionRows.ts';
import { isGeneralCrewMission, readMissionCrewSnapshot } from '../save/crewSnapshotInMission.ts';
import { readHubs } from '../save/gameState/airportDataInSave.ts';
import { readAllRows } from '../save/gameState/readAllRows.ts';
import { readShownFleet } from '../save/gameState/shownFleet.ts';
import { readLocalActiveMission } from '../save/storedMission.ts';
import type { SharedServices } from '../services/sharedServices.ts';

type MovementProjectionServices = Pick<SharedServices, 'save' | 'reference' | 'pushToWindow'>;

export interface MovementProjections {
  /** Reads the current projection. Its `sequence` is higher than in all earlier projections. */
  currentMovementProjection(): MovementProjection;
  /** Sends the projection to the page. */
  publishMovementProjection(): MovementProjection;
  /** Returns how often the save has changed. If it changes during a request, the server's answer might be older than the save. */
  movementCommitVersion(): number;
  /** To be called after each change of data that the server also holds. */
  raiseMovementCommitVersion(): void;
}

export const createMovementProjections = (services: MovementProjectionServices): MovementProjections => {
  const epoch = randomUUID();
  let sequence = 0;
  let commits = 0;
  const currentMovementProjection = (): MovementProjection => {
    sequence += 1;
    return { epoch, sequence, ...readMovementProjection(services.save.getGameStateDb(), services.reference) };
  };
  return {
    currentMovementProjection,
    publishMovementProjection: () => {
      const projection = currentMovementProjection();
      services.pushToWindow('v1:movement-projected', projection);
      return projection;
    },
    movementCommitVersion: () => commits,
    raiseMovementCommitVersion: () => {
      commits += 1;
    },
  };
};

const readMovementProjection = (
  db: Database,
  catalogues: Pick<ReferenceQueries, 'aircraft' | 'employees'>,
): Omit<MovementProjection, 'epoch' | 'sequence'> => {
  const user = db.prepare<[], UserStatusRow>('SELECT * FROM user_status WHERE id = 1').get();
  return {
    assignedAircraftId: user?.assigned_aircraft_id ?? null,
    currentAirportIcao: user?.current_airport_icao ?? null,
    ...(user && {
      company: {
        officeLevel: Number(user.office_level),
        trainingManual: Number(user.training_manual),
        hubTransferUsed: Number(user.hub_transfer_used),
        pilotRatingIndex: Number(user.pilot_rating_index),
        hubIcaos: readHubs(db).map(({ icao }) => icao),
      },
    }),
    aircraft: readShownFleet(db, catalogues),
    employees: readAllRows<HiredEmployeeRow>(db, 'hired_employees').map((row) =>
      Object.assign(row, { name_jp: catalogues.employees.getById(row.employee_id)?.name_jp ?? '' }),
    ),
    aiMissions: readActiveMissions(db),
    ...readMissionCrew(db),
  };
};

const readMissionCrew = (db: Database): Pick<MovementProjection, 'missionCrew'> => {
  const mission = readLocalActiveMission(db);
  const crewSnapshot = isGeneralCrewMission(mission) ? readMissionCrewSnapshot(mission) : null;
  if (!crewSnapshot || !mission?.token) return {};
  return { missionCrew: { offerToken: mission.token, crewSnapshot, copilotHiredId: crewSnapshot.copilotHiredId } };
};
