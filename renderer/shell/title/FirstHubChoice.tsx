import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { officeWeeklyRent } from '../../../rules/company/officeLevels.ts';
import type { Airport, AirportType } from '../../../rules/records/airports.ts';
import { AirportFacilityButton } from '../../airport/AirportDetailsButton.tsx';
import { AirportCodeField, useAirportCodeEntry } from '../../map/AirportCodeField.tsx';
import { AIRPORT_TYPE_COLOR } from '../../map/airportDots.ts';
import { BaseLayerPicker } from '../../map/BaseLayerPicker.tsx';
import { createMapTileOptions } from '../../map/baseLayers.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import { useAirport } from '../../state/referenceData.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { handleYes } from './createCompanyAtChosenHub.ts';
import { createHubChoiceMap } from './hubChoiceMap.ts';

type Candidate = Pick<Airport, 'icao' | 'name' | 'type' | 'iso_country'>;

const typeNames: Record<AirportType, TextKey> = {
  large_airport: 'ss_large_airport',
  medium_airport: 'ss_medium_airport',
  small_airport: 'ss_small_airport',
};

/** Shows an airport type with the colour of its dots on the map. */
const TypeName = ({ type }: { readonly type: AirportType }) => (
  <span className="airport-type" style={{ '--dot': AIRPORT_TYPE_COLOR[type] } as CSSProperties}>
    {t(typeNames[type])}
  </span>
);

const layers = createMapTileOptions(14);

/** Shows a map of the world, on which the player chooses the first hub. */
const FirstHubChoice = () => {
  const place = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<ReturnType<typeof createHubChoiceMap> | null>(null);
  const codeField = useRef<HTMLInputElement>(null);
  const [chosen, setChosen] = useState<Candidate | null>(null);

  useEffect(() => {
    if (!place.current) return;
    const created = createHubChoiceMap(place.current, (airport) => {
      playSfx('/sounds/ui/click_airport.mp3');
      setChosen(airport);
    });
    setMap(created);
    return created.remove;
  }, []);
  // The field for the airport code has the focus, because the keyboard can't reach the dots on the map.
  useEffect(() => codeField.current?.focus(), []);

  // After the player has typed an airport's code, the dialog about this airport opens by itself, because the keyboard can't reach
  // the dots on the map.
  const entry = useAirportCodeEntry((airport) => map?.flyTo(airport, () => setChosen(airport)));
  return (
    <div className="hub-map" data-no-click-sound>
      <header>
        <img src="/images/title.png" alt="Wingloom" />
        <div>
          <h1>🌍 {t('ss_hub_hint')}</h1>
          <p>{t('ss_hub_hint_sub')}</p>
        </div>
      </header>
      <form onSubmit={entry.handleIcaoSearch}>
        <label htmlFor="airport-code">{t('map_search_title')}</label>
        <AirportCodeField entry={entry} ref={codeField} id="airport-code" />
      </form>
      <div ref={place} className="map" />
      <aside className="panel">
        {(Object.keys(typeNames) as AirportType[]).map((type) => (
          <TypeName key={type} type={type} />
        ))}
        <p className="hint">{t('ss_hub_legend_note')}</p>
      </aside>
      <BaseLayerPicker map={map?.map ?? null} options={layers} />
      {chosen && <HubQuestion key={chosen.icao} airport={chosen} onClose={() => setChosen(null)} />}
    </div>
  );
};

const HubQuestion = ({ airport, onClose }: { readonly airport: Candidate; readonly onClose: () => void }) => {
  const { icao, name, type } = airport;
  const runways = useAirport(icao)?.runways ?? [];
  const [isBusy, setIsBusy] = useState(false);
  const [failure, setFailure] = useState<TextKey | null>(null);

  const choose = async () => {
    setIsBusy(true);
    setFailure(null);
    const reason = await handleYes(airport);
    // After a success, there is no `reason`, and the page is about to be loaded again.
    if (!reason) return;
    setIsBusy(false);
    setFailure(reason);
  };
  const isLarge = type === 'large_airport';
  const shownCode = msfsAirportCode(icao);
  const rent = officeWeeklyRent(1, 1, type);
  return (
    <Dialog label={`${shownCode} ${name}`} onDismiss={isBusy ? undefined : onClose}>
      <h2 className="airport-code">
        {shownCode} <AirportFacilityButton icao={icao} />
      </h2>
      <p>{name}</p>
      <TypeName type={type} />
      {runways.length > 0 && (
        <section className="runways">
          <h3>{t('ss_runway_info')}</h3>
          {runways.map(({ le_ident, he_ident, length_ft, surface }, rank) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two runways of an airport can have the same data
            <p key={rank}>
              <b>{[le_ident, he_ident].filter(Boolean).join('/')}</b>
              <span>{length_ft ? `${formatNumber(length_ft)} ft` : ''}</span>
              <span>{surface}</span>
            </p>
          ))}
        </section>
      )}
      {isLarge ? (
        <p className="warning">{t('ss_hub_blocked')}</p>
      ) : (
        <>
          <h3>{t('ss_hub_confirm_q')}</h3>
          <p className="hint">
            {t('ss_hub_confirm_warn')}
            <br />
            {t('ss_hub_change_note')}
          </p>
          <p>{rent > 0 ? fill(t('ss_hub_rent'), { rent: formatNumber(rent) }) : t('ss_hub_bonus')}</p>
        </>
      )}
      {failure && (
        <p className="error" role="alert">
          {t(failure)}
        </p>
      )}
      <footer>
        <button type="button" className="quiet" disabled={isBusy} onClick={onClose}>
          {t(isLarge ? 'ss_reselect' : 'ss_hub_no')}
        </button>
        {!isLarge && (
          <button type="button" className="primary" disabled={isBusy} onClick={choose}>
            {t(isBusy ? 'ss_hub_configuring' : 'ss_hub_yes')}
          </button>
        )}
      </footer>
    </Dialog>
  );
};

export default FirstHubChoice;
