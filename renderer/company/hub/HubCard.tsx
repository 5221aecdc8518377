import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { AP_TYPE_BG, AP_TYPE_COLOR, AP_TYPE_LABEL } from '../../looks/airportLook.ts';
import { countryName } from '../../looks/countryFlagsAndNames.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { useEconomyEnabled } from '../../state/serverAndSimulatorStatus.ts';
import { changeTab } from '../../state/tabsAndSubScreens.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { fill, t } from '../../texts/texts.ts';
import { AirportWeatherMini } from '../../weather/AirportWeatherMini.tsx';
import { getWeatherBg } from '../../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../../weather/weatherScene.ts';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { openCompanyDialog } from '../shownCompanyDialog.ts';
import { handleDesignateHub, handleHubTransferClick, useHubEligibility, useHubTransfer } from './hubAirportChange.ts';

/** Returns the country's name in English, because the airport's size, such as "Large", is also shown in English. */
const getCountryName = (code: string | undefined): string => countryName(code, 'en');

const Airport = ({ icao }: { readonly icao: string }) => {
  const airport = useAirports(({ [icao]: known }) => known);
  const { hub } = useWeatherScene();
  return (
    <div className="hub-airport">
      <p className="headline">
        <strong>{msfsAirportCode(icao)}</strong>
        {airport && (
          <span className="badge" style={{ color: AP_TYPE_COLOR[airport.type], background: AP_TYPE_BG[airport.type] }}>
            {AP_TYPE_LABEL[airport.type]}
          </span>
        )}
        <AirportWeatherMini scene={hub} />
      </p>
      <p>{airport?.name}</p>
      <small>{getCountryName(airport?.iso_country)}</small>
    </div>
  );
};

/** Translates the scene's weather into the codes of weather reports, by which `getWeatherBg` chooses the picture. */
const phenomena = { calm: [], rain: ['RA'], snow: ['SN'] };

const View = () => {
  const { airport, backgroundWeather, time } = useWeatherScene().hub;
  const picture = getWeatherBg(airport.type, phenomena[backgroundWeather], airport.runwaySurfaces, time);
  return <img className="view" src={picture} alt="" />;
};

/** Returns what it costs to move the hub to the player's airport, or why that can't be done. */
const useTransferStatus = (): string | null => {
  const { isAlreadyHub, isLargeBlocked, hasEligible, transfer } = useHubEligibility();
  const hasHub = usePlayerStore(({ hubIcaos }) => hubIcaos.length > 0);
  const here = usePlayerStore(({ currentAirportIcao }) => currentAirportIcao);
  const type = useAirports(({ [here]: airport }) => airport?.type);
  if (isAlreadyHub) return null;
  if (isLargeBlocked) return t('cp_hub_need_tp');
  if (!hasEligible) return type ? fill(t('cp_hub_no_aircraft'), { type: AP_TYPE_LABEL[type] }) : null;
  if (!hasHub || transfer.isRefund) return null;
  return transfer.isFree ? t('cp_free') : t('cp_hub_cost_pre') + formatNumber(transfer.amount);
};

const MoveButton = () => {
  const hasHub = usePlayerStore(({ hubIcaos }) => hubIcaos.length > 0);
  const { isAlreadyHub, isEligible } = useHubEligibility();
  const { isAsking, isMoving } = useHubTransfer();
  const isReady = useEconomyEnabled();
  const label = isAlreadyHub ? 'cp_hub_current' : hasHub ? 'cp_hub_transfer_btn' : 'cp_hub_designate_btn';
  return (
    <ServerButton
      className={hasHub ? 'quiet' : 'primary pulsing'}
      disabled={!isEligible || !isReady || isMoving}
      // A disabled button would lose the focus, and then not get it back from the dialog that opens next.
      aria-busy={isAsking}
      onClick={() => void (hasHub ? handleHubTransferClick() : handleDesignateHub())}
    >
      {t(label)}
    </ServerButton>
  );
};

export const HubCard = () => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  const message = useHubTransfer((transfer) => transfer.message);
  const status = useTransferStatus();
  return (
    <section className="company-card">
      <header>
        <h2>{t('cp_hub_title')}</h2>
        <button type="button" className="edit" onClick={() => openCompanyDialog('community')}>
          {t('hc_title')}
        </button>
      </header>
      {hub ? <Airport icao={hub} /> : <p className="hint">{t('cp_hub_none')}</p>}
      {hub && <View />}
      <footer>
        {message ? (
          <p className={message.ok ? 'success' : 'error'} role="status">
            {message.text}
          </p>
        ) : (
          <p className="hint">{status}</p>
        )}
        <MoveButton />
        <button type="button" className="quiet" onClick={() => changeTab('map')}>
          {t('cp_map_btn')}
        </button>
      </footer>
    </section>
  );
};
