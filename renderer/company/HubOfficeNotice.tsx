import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { countryName } from '../looks/countryFlagsAndNames.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAirport } from '../state/referenceData.ts';
import { t } from '../texts/texts.ts';
import './hubOfficeNotice.css';

/** Explains that the office on this screen is the one at the hub, wherever the player is. */
export const HubOfficeNotice = () => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0]);
  const airport = useAirport(hub);
  const place = [airport?.name, airport?.municipality, countryName(airport?.iso_country)].filter(Boolean).join(' · ');
  return (
    <aside className="hub-office-notice">
      <b>{t('hub_office_title')}</b>
      {hub && (
        <p>
          <strong>{msfsAirportCode(hub)}</strong> {place}
        </p>
      )}
      <p>{t('hub_office_desc')}</p>
    </aside>
  );
};
