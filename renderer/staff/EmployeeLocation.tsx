import { formatAirportCodes } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { useOwnedAircraftFacts } from '../hangar/aircraftCrewAndMaintenance.ts';
import { useAircraftLocation } from '../hangar/aircraftLocation.ts';
import { formatAircraftLabel } from '../looks/aircraftNames.ts';
import type { StaffRecord } from '../state/employeeRowConversion.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirports } from '../state/referenceData.ts';
import { t } from '../texts/texts.ts';

/** Returns the aircraft that the employee is assigned to, if there is one. */
export const useEmployeeAircraft = ({ assigned_aircraft_id }: Pick<StaffRecord, 'assigned_aircraft_id'>) =>
  usePlayerStore(({ aircraft }) => aircraft.find(({ id }) => id === assigned_aircraft_id));

export const formatWorkplace = ({ assigned_icao }: Pick<StaffRecord, 'assigned_icao'>): string =>
  assigned_icao ? formatAirportCodes(assigned_icao) : t('stf_unassigned');

const AboardPlace = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const facts = useOwnedAircraftFacts(aircraft);
  const location = useAircraftLocation(aircraft, facts);
  const town = useAirports(({ [aircraft.parked_icao]: airport }) => airport?.municipality || airport?.name);
  const name = formatAircraftLabel(aircraft);
  const text = facts.isOnAir ? `✈ ${location}, ${name}` : `📍 ${name}, ${location}${town ? ` ${town}` : ''}`;
  return <span title={text}>{text}</span>;
};

/** Shows the aircraft or the airport where an employee is. */
export const EmployeeLocation = ({ employee }: { readonly employee: StaffRecord }) => {
  const aircraft = useEmployeeAircraft(employee);
  return aircraft ? <AboardPlace aircraft={aircraft} /> : <span>📍 {formatWorkplace(employee)}</span>;
};
