/** Tells whether a task of the tutorial is done. Only the current state of the company counts, and not how it was reached. */
import type { OwnedAircraftRow } from '../../rules/records/aircraft.ts';
import type { HiredEmployeeRow } from '../../rules/records/staff.ts';

export interface CompanySnapshot {
  /** The local id of the aircraft that the player flies. */
  readonly playerAircraftId: number | null;
  readonly aircraft: readonly Pick<OwnedAircraftRow, 'id' | 'ai_status'>[];
  readonly hasMission: boolean;
  readonly totalFlights: number;
  readonly employees: readonly Pick<
    HiredEmployeeRow,
    'role' | 'status' | 'pilot_slot' | 'assigned_aircraft_id' | 'assigned_icao'
  >[];
  readonly hubIcao: string | undefined;
}

/** The states of an aircraft whose hired crew may depart, or has departed. In "IDLE", the crew is looking for a contract. */
const APPROVED_AI_STATUSES: readonly string[] = ['DISPATCH_COUNTDOWN', 'ON_MISSION_AI', 'IDLE'];

const pilotCaptainAircraftIds = ({ employees, playerAircraftId }: CompanySnapshot): readonly number[] =>
  employees.flatMap(({ role, pilot_slot, assigned_aircraft_id: id }) =>
    role === 'PILOT' && pilot_slot === 'CAPTAIN' && id !== null && id !== playerAircraftId ? id : [],
  );

const tasks: Readonly<Record<number, (company: CompanySnapshot) => boolean>> = {
  1: ({ playerAircraftId }) => playerAircraftId !== null,
  2: ({ hasMission, totalFlights }) => hasMission || totalFlights >= 1,
  3: ({ totalFlights }) => totalFlights >= 1,
  4: ({ aircraft }) => aircraft.length >= 2,
  5: ({ employees }) => employees.some(({ role }) => role === 'PILOT'),
  6: (company) => pilotCaptainAircraftIds(company).length > 0,
  7: (company) => {
    const captained = pilotCaptainAircraftIds(company);
    return company.aircraft.some(({ id, ai_status }) => captained.includes(id) && APPROVED_AI_STATUSES.includes(ai_status));
  },
  8: ({ employees, hubIcao }) =>
    hubIcao !== undefined &&
    employees.some(
      ({ role, status, assigned_icao }) =>
        (role === 'MECHANIC' || role === 'DISPATCHER') && status === 'ASSIGNED' && assigned_icao === hubIcao,
    ),
};

export const isTutorialTaskComplete = (step: number, company: CompanySnapshot): boolean => tasks[step]?.(company) ?? false;
