import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { leasePreflightLabel } from '../../rules/fleet/leasedAircraftReservationBeforeDeparture.ts';
import { calcMaintenanceRemaining } from '../../rules/fleet/maintenanceInterval.ts';
import { resolveFlightCrew } from '../flight/flightCrew.ts';
import { isPayObstacle } from '../flight/flightHint.ts';
import { formatFlightHint, useFlightHint } from '../flight/useFlightHint.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getIntlLocale } from '../texts/language.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';

const today = (): string =>
  new Date().toLocaleDateString(getIntlLocale(), { year: 'numeric', month: '2-digit', day: '2-digit', weekday: 'short' });

/** Shows the date, the aircraft and its crew. */
const CrewLine = () => {
  const mission = useShownMission();
  const employees = useStaffStore((staff) => staff.employees);
  const playerName = usePlayerStore((player) => player.playerName);
  const aircraft = usePlayerStore((player) => player.aircraft.find(({ id }) => id === mission.selectedAircraftId));
  const { captain, copilot } = resolveFlightCrew(mission, employees);
  const { usedH, overdue } = calcMaintenanceRemaining(
    aircraft?.hobbs_hours ?? 0,
    aircraft?.category,
    aircraft?.last_maintenance_at,
  );
  return (
    <p className="crew">
      <span>{today()}</span>
      <span>
        <b>{aircraft?.short_name || aircraft?.name || '—'}</b>{' '}
        <span className={overdue ? 'warning' : ''}>{aircraft ? `${overdue ? '⚠ ' : ''}${usedH.toFixed(1)}h` : '—'}</span> /{' '}
        <small>CPT</small> {(captain && getEmpName(captain)) || playerName || t('mas_default_captain')}
        {copilot && (
          <>
            {' '}
            <small>FO</small> {getEmpName(copilot)}
          </>
        )}
      </span>
    </p>
  );
};

export const MissionHeader = () => {
  const mission = useShownMission();
  const phase = useMissionStore((store) => store.phase);
  const hint = useFlightHint();
  const isLeased = usePlayerStore(({ aircraft }) =>
    Boolean(aircraft.find(({ id }) => id === mission.selectedAircraftId)?.lease_due_at),
  );
  return (
    <header className="flight-header">
      <div>
        <span className="tag">{t(phase === 'IDLE' ? leasePreflightLabel(mission, isLeased) : 'mas_active_tag')}</span>
        {isPayObstacle(hint) && (
          <span className="error" role="alert">
            {formatFlightHint(hint, mission)}
          </span>
        )}
        <h1>
          {msfsAirportCode(mission.departure)} → {msfsAirportCode(mission.arrival)}
          {mission.isRoundTrip && <span className="leg">LEG {mission.leg ?? 1}/2</span>}
        </h1>
      </div>
      <CrewLine />
    </header>
  );
};
