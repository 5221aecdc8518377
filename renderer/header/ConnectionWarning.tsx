import { useMissionStore } from '../state/missionStore.ts';
import { type FlightConnection, useFlightConnectionHealth } from '../state/statusStores.ts';
import { t } from '../texts/texts.ts';

const losses: ReadonlySet<FlightConnection> = new Set(['BRIDGE_LOST', 'SIM_LOST', 'DATA_STALE']);

/** In the layer of the dialogs, where what comes last lies above the others: it joins again with each new one. */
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

/** A flight without data fails, unless it is a contract's. */
export const ConnectionWarning = () => {
  const activeMission = useMissionStore((store) => store.activeMission);
  const settlementPrep = useMissionStore((store) => store.settlementPrep);
  const { status } = useFlightConnectionHealth();
  if (!activeMission || !losses.has(status)) return null;
  const isFlown = !activeMission.isCheckRide && settlementPrep.ready && settlementPrep.settlement;
  if (isFlown) return null;
  return (
    <p className="connection-warning" role="alert" popover="manual" ref={keepOnTop}>
      <b>{t(status === 'DATA_STALE' ? 'sim_data_stale' : 'sim_connection_lost')}</b>{' '}
      {t(activeMission.isCompetitive ? 'sim_connection_contract' : 'sim_connection_consequence')}
    </p>
  );
};
