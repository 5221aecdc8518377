import { type ReactNode, useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { MissionCandidate } from '../../rules/records/mission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { showActiveMission } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { fill, t, textForCount } from '../texts/texts.ts';
import { formatTimeOfDay } from '../time/useCurrentMinute.ts';
import { BoardedAircraftHint } from './BoardedAircraftHint.tsx';
import { FlightCatBadge } from './badges.tsx';
import './board.css';
import { filterAndSortRows, hasFilter, noFilter } from './boardFilter.ts';
import { pickVisibleRows } from './boardRows.ts';
import { CheckRideCard } from './CheckRideCard.tsx';
import { FilterBar } from './FilterBar.tsx';
import { OfferCard } from './OfferCard.tsx';
import { useBoardAnimation } from './useBoardAnimation.ts';
import { useBoardRows } from './useBoardRows.ts';
import { useOfferBoard } from './useOfferBoard.ts';

const nothing: readonly MissionCandidate[] = [];

interface Props {
  /** Whether the player sees the board. */
  readonly isActive: boolean;
  readonly boardTabs: ReactNode;
}

/** Shows the offers of the airport where the player is. */
export const OfferBoard = ({ isActive, boardTabs }: Props) => {
  const { icao, list, isGenerating, now, weather, refreshes, refresh } = useOfferBoard(isActive);
  const [filter, setFilter] = useState(noFilter);
  const checkRide = usePlayerStore((player) => player.checkRideStatus);
  const isFlying = useMissionStore(({ activeMission }) => activeMission !== null);
  const rows = useBoardRows(list?.missions ?? nothing);
  const shown = filterAndSortRows(list ? pickVisibleRows(rows, list.generatedAt, now) : [], filter);

  const boardAnimation = useBoardAnimation(isActive);

  const isBusy = weather.isLoading || isGenerating;
  const canRefresh = refreshes.count < refreshes.max;
  const emptyText = hasFilter(filter) ? 'mls_empty_filter' : 'mls_empty_depart';
  const isSearching = isGenerating && rows.length === 0;
  return (
    <section className="board" aria-busy={isSearching}>
      <header>
        {boardTabs}
        <div className="tools">
          {isFlying && (
            <button type="button" className="primary" onClick={() => showActiveMission()}>
              {t('mls_active_btn')}
            </button>
          )}
          <button
            type="button"
            className="quiet"
            disabled={isBusy || !canRefresh}
            title={fill(t(canRefresh ? 'mls_refresh_avail' : 'mls_refresh_used'), refreshes)}
            onClick={refresh}
          >
            <i className={isBusy ? 'turning' : ''}>⟳</i>
            {!isBusy && weather.fetchedAt !== null && <span>{formatTimeOfDay(weather.fetchedAt)}Z</span>}
            <b>
              {refreshes.count}/{refreshes.max}
            </b>
          </button>
        </div>
        <h2>
          📍 {msfsAirportCode(icao)}
          {t('mls_depart_suffix')} <FlightCatBadge icao={icao} />
        </h2>
        <FilterBar filter={filter} onChange={setFilter}>
          <output>
            {t('mls_total_prefix')}
            {shown.length}
            {textForCount('mls_total_suffix', shown.length)}
          </output>
        </FilterBar>
      </header>
      <div {...boardAnimation} className="offers">
        {checkRide?.status === 'ACTIVE' && <CheckRideCard checkRide={checkRide} />}
        {!isFlying && <BoardedAircraftHint />}
        {shown.length === 0 ? (
          <div className="no-offers">
            <p>{isSearching ? t('mls_generating') : `📭 ${t(emptyText)}`}</p>
            <p className="hint">{t(isSearching ? 'mls_generating_sub' : `${emptyText}_hint`)}</p>
          </div>
        ) : (
          <ul>
            {shown.map((row, place) => (
              <li key={row.offer.id}>
                <OfferCard row={row} place={place} />
              </li>
            ))}
          </ul>
        )}
      </div>
    </section>
  );
};
