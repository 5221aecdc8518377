import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import { useEconomyEnabled, useServerOnline } from '../../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { adaptKoreanParticle, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { useMapPopups } from '../mapPopups.ts';
import { ContractCannotStartWarning } from './ContractCannotStartWarning.tsx';
import { formatAircraftName } from './formatAircraftName.ts';
import { handleMove, useTravel } from './playerTravel.ts';
import { useTravelQuote } from './useTravelQuote.ts';

/** Asks the player to confirm the journey, and shows the money that would be left. */
export const TravelQuestion = ({ airport }: { readonly airport: AirportWithRunways }) => {
  const { distanceNm, aircraft, cost, balance } = useTravelQuote(airport);
  const { isPending, error } = useTravel();
  const isOnline = useServerOnline();
  const isEconomyReady = useEconomyEnabled();
  const canMove = isOnline && isEconomyReady;
  const aircraftName = aircraft && (aircraft.short_name || aircraft.name);
  const cancel = () => useMapPopups.setState({ isConfirming: false });
  return (
    <Dialog className="travel-question" label={t('map_confirm_move_q')} onDismiss={isPending ? undefined : cancel}>
      <p className="sign" aria-hidden>
        {aircraft ? '🛫' : '✈️'}
      </p>
      <h2>
        <b>{airport.name}</b>
        {adaptKoreanParticle(airport.name, t('map_confirm_move_to'))}
        <br />
        {aircraftName && aircraftName + adaptKoreanParticle(aircraftName, t('map_confirm_with_ac'))}
        {t('map_confirm_move_q')}
      </h2>
      <dl>
        <dt>{t('map_confirm_dest')}</dt>
        <dd>{msfsAirportCode(airport.icao)}</dd>
        <dt>{t('map_confirm_dist')}</dt>
        <dd>{formatNumber(distanceNm)} nm</dd>
        {aircraft && (
          <>
            <dt>{t('map_confirm_ac')}</dt>
            <dd>{formatAircraftName(aircraft)}</dd>
          </>
        )}
        <dt>{t(aircraft ? 'map_confirm_fuel' : 'map_move_cost')}</dt>
        <dd>−${formatNumber(cost)}</dd>
        <dt>{t('map_confirm_after')}</dt>
        <dd>{dollars(balance - cost)}</dd>
      </dl>
      <ContractCannotStartWarning icao={airport.icao} companion={aircraft} />
      <p className={error ? 'state error' : 'state hint'} role="status">
        {isPending && t('map_move_pending')}
        {error}
      </p>
      <footer>
        <button type="button" className="quiet" disabled={isPending} onClick={cancel}>
          {t('map_confirm_no')}
        </button>
        <button
          type="button"
          className="primary"
          disabled={!canMove || isPending}
          title={canMove ? undefined : t('srv_action_locked')}
          onClick={() => void handleMove(aircraft?.id ?? null)}
        >
          {t('map_confirm_yes')}
        </button>
      </footer>
    </Dialog>
  );
};
