import { useEffect, useState } from 'react';
import { usePlayerStore } from '../../state/playerStore.ts';
import { t } from '../../texts/texts.ts';
import { getOfficeRoomBg } from '../../weather/screenBackgroundsByWeather.ts';
import { useWeatherScene } from '../../weather/weatherScene.ts';
import { CompanyDisplay } from '../CompanyNameAndOwner.tsx';
import { LeaderboardHrOfficer } from './LeaderboardHrOfficer.tsx';
import './leaderboard.css';
import { resetLeaderboard, switchLeaderboardMetric, useLeaderboard } from './leaderboard.ts';
import { formatRank, formatValue, METRICS, type Metric } from './metrics.ts';

const Rankings = () => {
  const { metric, boards, hasFailed } = useLeaderboard();
  const board = boards[metric];
  if (hasFailed) return <p className="state">{t('ss_err_network')}</p>;
  if (!board) return <p className="state">{t('lb_loading')}</p>;
  if (board.isLocked) return <p className="state">{t('lb_locked')}</p>;
  return (
    // The `key` makes the list start at the top when the player chooses another ranking.
    <ol key={metric}>
      {board.rows.map(({ rank, company_name, company_tag, nickname, value }, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: players can share ranks and names, and their rows hold no state
        <li key={place} data-rank={rank}>
          <b>{rank}</b>
          <span>
            <CompanyDisplay companyName={company_name} companyTag={company_tag} nickname={nickname} />
          </span>
          <em>{formatValue(metric, value)}</em>
        </li>
      ))}
    </ol>
  );
};

const OwnRank = () => {
  const { metric, boards } = useLeaderboard();
  const { playerName, companyName, companyTag } = usePlayerStore();
  const own = boards[metric]?.own;
  if (!own) return null;
  return (
    <footer>
      <small>{t('lb_my_rank')}</small>
      <b>{formatRank(own.rank)}</b>
      <span>{companyName ? <CompanyDisplay companyName={companyName} companyTag={companyTag} /> : playerName}</span>
      <em>{formatValue(metric, own.value)}</em>
    </footer>
  );
};

/** Shows how all players' companies rank. */
const LeaderboardTab = () => {
  // This room is at the hub, so it shows the hub's weather.
  const { hub } = useWeatherScene();
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const metric = useLeaderboard((board) => board.metric);
  const [root, setRoot] = useState<HTMLElement | null>(null);
  useEffect(() => {
    void switchLeaderboardMetric('assets');
    return resetLeaderboard;
  }, []);
  return (
    <main className="room-tab leaderboard-tab" ref={setRoot}>
      <img className="room" src={getOfficeRoomBg('hr', officeLevel, hub)} alt="" />
      <LeaderboardHrOfficer root={root} />
      <section className="room-panel leaderboard-panel panel">
        <header>
          <h1>{t('nav_leaderboard')}</h1>
          <div className="tabs" role="tablist">
            {(Object.keys(METRICS) as Metric[]).map((each) => (
              <button
                key={each}
                type="button"
                role="tab"
                aria-selected={each === metric}
                onClick={() => void switchLeaderboardMetric(each)}
              >
                {t(METRICS[each].tab)}
              </button>
            ))}
          </div>
        </header>
        <Rankings />
        <OwnRank />
      </section>
    </main>
  );
};

export default LeaderboardTab;
