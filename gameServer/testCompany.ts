/** For tests: creates companies in any state that a test needs. */
import { randomUUID } from 'node:crypto';
import type { EndpointContext } from './endpointDefinition.ts';
import type { Employee } from './playerGameState.ts';
import { refuseIfMissing } from './refusals.ts';
import { newEmployee } from './staff/employeeRecords.ts';
import type { GameServer } from './startGameServer.ts';
import { createTestPlayer } from './testPlayer.ts';

/** Creates a company at Incheon, with a million dollars and one light aircraft. */
export const createTestCompany = async (
  gameServer: GameServer,
  prepare: (context: EndpointContext) => void = () => undefined,
) => {
  const player = createTestPlayer(gameServer, randomUUID());
  const { aircraft_instance_id: aircraft } = await player.foundCompany();
  const change = <Answer>(work: (context: EndpointContext) => Answer): Answer => gameServer.change(player.googleSub, work);
  change((context) => {
    context.book(900_000, 'GRANT');
    prepare(context);
  });
  return { ...player, aircraft, change };
};

/** Adds an employee of this type, with a contract and at Incheon. */
export const employ = ({ game, reference, time }: EndpointContext, typeId: string, changes: Partial<Employee> = {}): Employee => {
  const employee: Employee = {
    ...newEmployee(refuseIfMissing(reference.employees.getById(typeId)), time),
    contract_status: 'CONTRACTED',
    location_icao: 'RKSI',
    ...changes,
  };
  game.employees.push(employee);
  return employee;
};

/** Adds a captain for the company's first aircraft, at the same airport. */
export const addCaptainToAircraft = (context: EndpointContext, changes: Partial<Employee> = {}): Employee => {
  const [aircraft] = context.game.aircraft;
  if (!aircraft) throw new Error('NO_AIRCRAFT');
  return employ(context, 'PLT001', {
    status: 'ASSIGNED',
    current_rating: 'Single',
    assigned_aircraft_instance_id: aircraft.instance_id,
    pilot_slot: 'CAPTAIN',
    location_icao: aircraft.location_icao,
    ...changes,
  });
};
