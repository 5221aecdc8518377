/** For tests: finds faults in a company's state that would make a client refuse the state. */
import type { CompanyStateOnServer } from '../rules/records/server/accountCalls.ts';
import type { ServerCrewMission } from '../rules/records/server/autonomousCalls.ts';
import { getUnlockedRating } from '../rules/staff/licenceRatings.ts';

const isUnique = (values: readonly unknown[]): boolean => new Set(values).size === values.length;

export const findStateFaults = (state: CompanyStateOnServer, sessions: readonly ServerCrewMission[]): string[] => {
  const { aircraft, employees, inventory, maintenance, company } = state;
  const fleet = new Set(aircraft.map(({ instance_id }) => instance_id));
  const staff = new Set(employees.map(({ instance_id }) => instance_id));
  const seated = employees.filter(({ assigned_aircraft_instance_id }) => assigned_aircraft_instance_id !== null);
  const active = sessions.filter(({ status }) => status === 'ACTIVE');

  const holds = {
    'no id comes twice': isUnique([...aircraft, ...employees].map(({ instance_id }) => instance_id)),
    'every aircraft is somewhere': aircraft.every(({ location_icao, status }) => location_icao !== null && status === 'OWNED'),
    'a transit is told whole or not at all': aircraft.every(({ transit_to_icao, transit_arrives_at, transit_cause }) =>
      [transit_to_icao, transit_arrives_at, transit_cause].every((part) => (part === null) === (transit_to_icao === null)),
    ),
    'seats are in aircraft of the company': seated.every((one) => fleet.has(one.assigned_aircraft_instance_id ?? '')),
    'a seat has one pilot': isUnique(seated.map((one) => `${one.assigned_aircraft_instance_id} ${one.pilot_slot}`)),
    'who has a post is assigned': employees.every(
      (one) => (one.status === 'ASSIGNED') === (one.assigned_aircraft_instance_id !== null || one.assigned_icao !== null),
    ),
    'work on the ground is at the hub': employees.every(
      ({ assigned_icao }) => assigned_icao === null || assigned_icao === company?.hub?.icao,
    ),
    'pilots have the ratings of their levels': employees.every(
      ({ role, current_rating: rating, current_level }) =>
        role !== 'PILOT' || !rating || getUnlockedRating(rating, current_level, role) === rating,
    ),
    'nobody works without a contract': employees.every(
      (one) => one.contract_status === 'CONTRACTED' || one.status === 'UNASSIGNED',
    ),
    'everybody is somewhere': employees.every((one) => one.contract_status === 'PENDING' || one.location_icao !== null),
    'no stack is empty': inventory.every(({ quantity }) => quantity > 0),
    'the workshop holds what is mended': aircraft.every(
      ({ instance_id, maintenance_status }) =>
        (maintenance_status === 'IN_MAINTENANCE') === maintenance.some((session) => session.aircraft_instance_id === instance_id),
    ),
    'who flies alone is in the company': active.every(
      (one) =>
        fleet.has(one.aircraft_instance_id) &&
        staff.has(one.pilot_instance_id) &&
        (one.copilot_instance_id === null || staff.has(one.copilot_instance_id)),
    ),
    'an aircraft flies one mission': isUnique(active.map((one) => one.aircraft_instance_id)),
  };
  return Object.entries(holds).flatMap(([rule, isTrue]) => (isTrue ? [] : [rule]));
};
