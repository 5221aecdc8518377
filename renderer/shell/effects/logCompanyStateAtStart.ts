/**
 * Writes the first lines of the event log: where the player is, what the company does, and whether the outside services answer.
 */
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { getAllTransitingAircraft } from '../../../rules/fleet/aircraftMovedWithoutMission.ts';
import { aircraftMaintenanceStatus } from '../../../rules/fleet/maintenanceInterval.ts';
import { hasAssignedDispatchCrew } from '../../../rules/staff/aircraftAndCrewAvailability.ts';
import { parseServerTimeMs } from '../../../rules/times.ts';
import { isInWorkshop, readMaintenanceSession } from '../../hangar/aircraftMaintenanceSessions.ts';
import { formatAircraftLabel } from '../../looks/aircraftNames.ts';
import { addEventLogLine, formatArrivalDurationSec } from '../../state/eventLogLines.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { fetchMetars } from '../../weather/fetchMetars.ts';
import { getCachedMetar } from '../../weather/metarCache.ts';
import { checkMetarServiceAvailable } from '../../weather/metarService.ts';
import { describeCrewFlight } from './aircraftArrivals.ts';

const route = (from: string, to: string) => ({ from: msfsAirportCode(from), to: msfsAirportCode(to) });

const writeLocation = async (): Promise<void> => {
  const { currentAirportIcao: icao, hubIcaos } = usePlayerStore.getState();
  const airport = await window.airportsAPI.getByIcao(icao).catch(() => null);
  const code = msfsAirportCode(icao);
  const ap = airport?.name ? `${code} (${airport.name})` : code;
  const hub = msfsAirportCode(hubIcaos[0]);
  if (hub) addEventLogLine('system', 'evlog_sys_location', { ap, hub });
  else addEventLogLine('system', 'evlog_sys_location_nohub', { ap });
};

const writeFleet = (): void => {
  const { aircraft, aiActiveMissions, assignedAircraftId, hubIcaos } = usePlayerStore.getState();
  const hub = hubIcaos[0] ?? null;
  const now = getUtcNow();
  const moving = getAllTransitingAircraft(aircraft, hub);
  const onMission = new Set(aiActiveMissions.map(({ aircraft_own_id }) => aircraft_own_id));
  const busy = new Set([...onMission, ...moving.map(({ id }) => id)]);
  const idle = aircraft.filter(({ id }) => !busy.has(id)).length;
  if (aircraft.length === 0) addEventLogLine('system', 'evlog_sys_fleet_none');
  else
    addEventLogLine('system', 'evlog_sys_fleet', {
      total: aircraft.length,
      idle,
      transit: moving.length,
      mission: onMission.size,
    });

  const { activeMission } = useMissionStore.getState();
  if (activeMission) addEventLogLine('system', 'evlog_sys_own_flight', route(activeMission.departure, activeMission.arrival));
  for (const each of moving) {
    const dur = formatArrivalDurationSec((parseServerTimeMs(each.etaIso) - now) / 1000);
    addEventLogLine('ferry', 'evlog_transit_ongoing', {
      ac: formatAircraftLabel(each),
      ...route(each.fromIcao || '—', each.toIcao),
      dur,
    });
  }
  for (const mission of aiActiveMissions) {
    const { acName: ac, toIcao: to, remainMs } = describeCrewFlight(mission);
    addEventLogLine('aimission', 'evlog_ai_ongoing', {
      ac,
      ...route(mission.from_icao, to),
      dur: formatArrivalDurationSec(remainMs / 1000),
    });
  }
  for (const each of aircraft.filter(isInWorkshop)) {
    const session = readMaintenanceSession(each.id);
    const min = session ? Math.ceil((session.startMs + session.totalMs - now) / 60_000) : 0;
    if (min > 0) addEventLogLine('maintenance', 'evlog_maint_ongoing', { ac: formatAircraftLabel(each), min });
  }
  const { employees } = useStaffStore.getState();
  for (const each of aircraft) {
    // The hub's mechanics can lengthen the maintenance interval, so `employees` count here, as they do in the hangar.
    const { overdue } = aircraftMaintenanceStatus(each, employees, hub);
    if (overdue && !isInWorkshop(each)) addEventLogLine('alert', 'evlog_alert_maint', { ac: formatAircraftLabel(each) });
  }
  // Without a crew, an aircraft can't depart, and the player has nothing to approve.
  const waiting = aircraft.filter(
    (each) =>
      each.ai_status === 'AWAITING_APPROVAL' && each.id !== assignedAircraftId && hasAssignedDispatchCrew(each, employees),
  );
  if (waiting.length > 0) addEventLogLine('alert', 'evlog_alert_approval', { n: waiting.length });
};

const writeWeather = async (): Promise<void> => {
  const { currentAirportIcao: icao } = usePlayerStore.getState();
  await fetchMetars([icao], getUtcNow());
  const metar = getCachedMetar(icao);
  if (metar) return addEventLogLine('system', 'evlog_sys_metar_ok', { icao: msfsAirportCode(icao), cat: metar.flightCat });
  addEventLogLine('system', (await checkMetarServiceAvailable(icao)) ? 'evlog_sys_metar_ok_svc' : 'evlog_sys_metar_fail');
};

/** The key for the map comes from the game server, so getting it shows that the server can be reached. */
const writeServer = async (): Promise<void> => {
  const key = await window.mapTilesAPI.getKey().catch(() => null);
  if (key) return addEventLogLine('system', 'evlog_sys_server_ok');
  const isSignedOut = await window.authAPI.getStatus().then(
    ({ loggedIn }) => !loggedIn,
    () => false,
  );
  addEventLogLine('system', isSignedOut ? 'evlog_sys_server_offline' : 'evlog_sys_server_fail');
};

let isWritten = false;

/** Writes the summary, but only once for each time that the page is loaded. */
export const logSessionSummary = async (): Promise<void> => {
  if (isWritten) return;
  isWritten = true;
  await writeLocation();
  writeFleet();
  await writeWeather();
  await writeServer();
};
