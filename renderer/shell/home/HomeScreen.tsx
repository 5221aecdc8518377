import { useEffect, useState } from 'react';
import type { Airport } from '../../../rules/records/airports.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { SettingsModal } from '../settings/SettingsModal.tsx';
import './home.css';

/** The airport where the player stands, and the company that is at home there. */
export const HomeScreen = ({ onMainMenu }: { readonly onMainMenu: () => void }) => {
  const { companyName, playerName, level, balance, currentAirportIcao, hubIcaos, aircraft } = usePlayerStore();
  const [airport, setAirport] = useState<Airport | null>(null);
  const [showsSettings, setShowsSettings] = useState(false);
  useEffect(() => {
    let isCurrent = true;
    const show = (found: Airport | null) => isCurrent && setAirport(found);
    window.airportsAPI.getByIcao(currentAirportIcao).then(show, () => show(null));
    return () => {
      isCurrent = false;
    };
  }, [currentAirportIcao]);
  return (
    <main className="home">
      <header>
        <h1>{companyName}</h1>
        <span>
          {playerName} · Lv.{level}
        </span>
        <strong>${balance.toLocaleString()}</strong>
        <button type="button" className="quiet" onClick={() => setShowsSettings(true)}>
          {t('common_settings')}
        </button>
      </header>
      <section className="panel">
        <p className="hint">{t(hubIcaos.includes(currentAirportIcao) ? 'cp_hub_title' : 'map_hud_current')}</p>
        <h2>{currentAirportIcao}</h2>
        <p>{airport?.name}</p>
        <ul>
          {aircraft.map(({ id, registration, name }) => (
            <li key={id}>
              <b>{registration}</b> {name}
            </li>
          ))}
        </ul>
      </section>
      {showsSettings && <SettingsModal onClose={() => setShowsSettings(false)} onMainMenu={onMainMenu} />}
    </main>
  );
};
