import { mayEndCurrentFlight } from '../flight/currentFlightStage.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { type SimulatorConnectionHealth, useFlightConnectionHealth } from '../state/serverAndSimulatorStatus.ts';
import { t } from '../texts/texts.ts';

const losses: ReadonlySet<SimulatorConnectionHealth> = new Set(['BRIDGE_LOST', 'SIM_LOST', 'DATA_STALE']);

/** Keeps the warning above all dialogs. What opens last is on top, so the warning opens again after each new dialog. */
const keepOnTop = (warning: HTMLElement | null) => {
  if (!warning) return;
  warning.showPopover();
  const listening = new AbortController();
  const rise = ({ target, newState }: ToggleEvent) => {
    if (!(target instanceof HTMLDialogElement) || newState !== 'open') return;
    warning.hidePopover();
    warning.showPopover();
  };
  document.addEventListener('toggle', (event) => rise(event as ToggleEvent), { capture: true, signal: listening.signal });
  return () => listening.abort();
};

/**
 * Warns the player when the simulator sends no data during a mission. After ten minutes without data the mission fails, unless it
 * belongs to a competitive contract or the aircraft hasn't taken off yet.
 */
export const ConnectionWarning = () => {
  const activeMission = useMissionStore((store) => store.activeMission);
  const settlementPrep = useMissionStore((store) => store.settlementPrep);
  const mayFail = useMissionStore((store) => mayEndCurrentFlight('noSimulator', store));
  const { status } = useFlightConnectionHealth();
  if (!activeMission || !losses.has(status)) return null;
  const isFlown = !activeMission.isCheckRide && settlementPrep.ready && settlementPrep.settlement;
  if (isFlown) return null;
  return (
    <p className="connection-warning" role="alert" popover="manual" ref={keepOnTop}>
      <b>{t(status === 'DATA_STALE' ? 'sim_data_stale' : 'sim_connection_lost')}</b>{' '}
      {t(mayFail ? 'sim_connection_consequence' : 'sim_connection_uncounted')}
    </p>
  );
};
