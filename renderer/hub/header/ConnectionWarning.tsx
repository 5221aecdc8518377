import { useMissionStore } from '../../state/missionStore.ts';
import { type FlightConnection, useFlightConnectionHealth } from '../../state/statusStores.ts';
import { t } from '../../texts/texts.ts';

const losses: ReadonlySet<FlightConnection> = new Set(['BRIDGE_LOST', 'SIM_LOST', 'DATA_STALE']);

/** In the layer of the dialogs, which nothing else lies above. */
const show = (warning: HTMLElement | null) => warning?.showPopover();

/** A flight without data fails. */
export const ConnectionWarning = () => {
  const { activeMission, settlementPrep } = useMissionStore();
  const { status } = useFlightConnectionHealth();
  if (!activeMission || !losses.has(status)) return null;
  const isFlown = !activeMission.isCheckRide && settlementPrep.ready && settlementPrep.settlement;
  if (isFlown) return null;
  return (
    <p className="connection-warning" role="alert" popover="manual" ref={show}>
      <b>{t(status === 'DATA_STALE' ? 'sim_data_stale' : 'sim_connection_lost')}</b> {t('sim_connection_consequence')}
    </p>
  );
};
