import { type FormEvent, useEffect, useState } from 'react';
import { msfsAirportCode, storedAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { calcFerryDurationMs, calculateRelocationCost, ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { distanceNm } from '../../rules/flight/greatCircle.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { loadAirports, useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { useEconomyEnabled, useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { formatMmSs } from '../texts/durations.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { toCapitalLetters } from '../widgets/capitalLetters.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { startFerry } from './fleetMoves.ts';
import { closeHangarDialog } from './hangarStore.ts';

/** How many letters an airport code has. Many small airfields have codes with only three letters. */
const [SHORTEST_CODE, LONGEST_CODE] = [3, 4];

/** Returns the destination, and a quote with distance, time and cost. The quote is null until the destination is known. */
const useFerryQuote = (aircraft: OwnedAircraft, toIcao: string) => {
  const destination = useAirports((airports) => airports[toIcao]);
  const origin = useAirports((airports) => airports[aircraft.parked_icao]);
  const speed = useAircraftCatalogue(
    ({ types }) => types?.find(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id)?.cruise_speed_kts,
  );
  useEffect(() => {
    if (toIcao.length >= SHORTEST_CODE) void loadAirports([toIcao]);
  }, [toIcao]);
  if (!destination) return { destination, quote: null };
  const miles = origin ? distanceNm(origin, destination) : 0;
  const durationMs = calcFerryDurationMs(miles, ferrySpeedKts(speed, aircraft.category));
  return { destination, quote: { miles, durationMs, cost: calculateRelocationCost(miles) } };
};

export const FerryDialog = ({ aircraft }: { readonly aircraft: OwnedAircraft }) => {
  const [input, setInput] = useState('');
  const [failure, setFailure] = useState<TextKey | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  const isOnline = useServerOnline();
  const isReady = useEconomyEnabled();
  const balance = usePlayerStore((player) => player.balance);
  const toIcao = storedAirportCode(toCapitalLetters(input));
  const { destination, quote } = useFerryQuote(aircraft, toIcao);
  const isHere = toIcao === aircraft.parked_icao;
  const isPoor = quote !== null && quote.cost > balance;
  // An unknown code of three letters may lack the last one. So it is called wrong only when the player confirms it.
  const mayLackLetter = destination === null && toIcao.length < LONGEST_CODE;

  const error = (): string | null => {
    if (isHere) return t('hgr_ferry_err_same');
    if (destination === null && !mayLackLetter) return t('hgr_ferry_err_invalid');
    if (isPoor) return fill(t('hgr_ferry_err_funds'), { cost: formatNumber(quote.cost) });
    return failure && t(failure);
  };
  const canStart = quote !== null && !isHere && !isPoor && !isBusy && isOnline && isReady;

  const start = async (event: FormEvent) => {
    event.preventDefault();
    if (mayLackLetter) setFailure('hgr_ferry_err_invalid');
    if (!canStart) return;
    setIsBusy(true);
    const reason = await startFerry(aircraft, toIcao);
    setIsBusy(false);
    setFailure(reason);
    if (!reason) closeHangarDialog();
  };
  return (
    <Dialog label={t('hgr_ferry_prompt_title')} onDismiss={isBusy ? undefined : closeHangarDialog}>
      <h2>{t('hgr_ferry_prompt_title')}</h2>
      <p>
        <strong>{aircraft.name}</strong> · {msfsAirportCode(aircraft.parked_icao)}
      </p>
      <form className="ferry" onSubmit={(event) => void start(event)}>
        <input
          className="in-capitals"
          maxLength={LONGEST_CODE}
          placeholder={t('hgr_ferry_prompt_ph')}
          aria-label={t('hgr_ferry_prompt_title')}
          value={input}
          onChange={({ target }) => {
            setInput(target.value);
            setFailure(null);
          }}
        />
        {destination && quote && (
          <>
            <p className="hint">
              {[destination.name, destination.municipality].filter(Boolean).join(' · ')} · {Math.round(quote.miles)} NM
            </p>
            <dl>
              <dt>{t('hgr_coupon_cost_lbl')}</dt>
              <dd>{dollars(quote.cost)}</dd>
              <dt>{t('hgr_coupon_time_lbl')}</dt>
              <dd>{formatMmSs(quote.durationMs)}</dd>
            </dl>
          </>
        )}
        {error() && (
          <p className="error" role="alert">
            {error()}
          </p>
        )}
        <footer>
          <button type="button" className="quiet" disabled={isBusy} onClick={closeHangarDialog}>
            {t('hgr_cancel')}
          </button>
          <ServerButton type="submit" className="primary" disabled={!canStart && !mayLackLetter}>
            {t('hgr_ferry_prompt_confirm')}
          </ServerButton>
        </footer>
      </form>
    </Dialog>
  );
};
