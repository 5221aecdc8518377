import { useMissionStore } from '../state/missionStore.ts';
import { usePendingSettlementStore, useServerAvailabilityStore } from '../state/serverAndSimulatorStatus.ts';
import { useSimConnectStore } from '../state/simConnectStore.ts';
import { fill, t } from '../texts/texts.ts';
import { formatSimRate } from './hudFigures.ts';
import { HUD_SIM_PRESENTATION, hudSimTone } from './hudSimStatusAndColour.ts';
import { useHudSimStatus } from './useHudSimStatus.ts';

interface LinkProps {
  readonly name: string;
  /** The name of the CSS class that sets the colour. */
  readonly tone: string;
  readonly text: string;
}

const Link = ({ name, tone, text }: LinkProps) => {
  const description = `${name} · ${text}`;
  return (
    <div className={`link ${tone}`} role="img" aria-label={description} title={description}>
      {name}
    </div>
  );
};

const SimulatorLink = () => {
  const status = useHudSimStatus();
  const hasMission = useMissionStore(({ activeMission }) => activeMission !== null);
  return <Link name="MSFS 2024" tone={hudSimTone(status, hasMission)} text={t(HUD_SIM_PRESENTATION[status].textKey)} />;
};

const serverTexts = {
  online: 'hud_server_online',
  offline: 'hud_server_offline_hint',
  unknown: 'hud_server_unknown',
} as const;

const ServerLink = () => {
  const status = useServerAvailabilityStore(({ availability }) => availability.status);
  return <Link name="WLAA" tone={status} text={t(serverTexts[status])} />;
};

const HudSimRate = ({ rate }: { readonly rate: number | undefined }) => {
  const text = formatSimRate(rate) ?? '—';
  return (
    <div className="figure tall sim-rate" role="img" aria-label={fill(t('hud_sim_rate'), { rate: text })}>
      <small>{t('hud_sim_rate_label').replace(' ', '\n')}</small>
      <b className={formatSimRate(rate) && Number(rate) > 1 ? 'fast' : undefined}>{text}</b>
    </div>
  );
};

/** Shows how many flights the server still has to pay. */
export const PendingSettlements = () => {
  const count = usePendingSettlementStore((store) => store.count);
  if (count <= 0) return null;
  return (
    <div className="pending" title={t('hud_pending_settlement_hint')}>
      <span>{t('hud_pending_settlement')}</span> {count}
    </div>
  );
};

/** Shows whether the simulator and the game server are connected, and how fast the simulator's time runs. */
export const ConnectionStatus = () => {
  const rate = useSimConnectStore(({ flightData }) => flightData?.simRate);
  return (
    <>
      <div className="links">
        <SimulatorLink />
        <ServerLink />
      </div>
      <HudSimRate rate={rate} />
    </>
  );
};
