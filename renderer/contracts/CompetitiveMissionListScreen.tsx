import { type ReactNode, useEffect } from 'react';
import { create } from 'zustand';
import '../offers/board.css';
import { useBoardAnimation } from '../offers/useBoardAnimation.ts';
import { fill, t } from '../texts/texts.ts';
import { useAircraftAssignedToPlayer, useContractAircraftTypes } from './aircraftForContracts.ts';
import { keepBoardFresh, refreshBoard, useBoardRefresh } from './boardRefresh.ts';
import { ContractCard } from './ContractCard.tsx';
import { ContractFilters } from './ContractFilters.tsx';
import { useCompetitiveContractStore } from './competitiveContractStore.ts';
import './contractBoard.css';
import { useCurrentMinute } from '../time/useCurrentMinute.ts';
import { initialFilter, listShownContracts } from './shownContracts.ts';
import { useDistancesToDepartures } from './useDistancesToDepartures.ts';

/** A store, because the board is removed from the page during a mission. Afterwards, the player finds the same filter. */
const useContractFilter = create(() => initialFilter);

interface ListProps {
  readonly isActive: boolean;
  readonly onSelect: (contractId: string) => void;
  /** The tabs with which the player switches between the mission boards. They are shown at the top of this board. */
  readonly boardTabs: ReactNode;
}

/** Shows the contracts that all companies compete for. */
const CompetitiveMissionListScreen = ({ isActive, onSelect, boardTabs }: ListProps) => {
  const contracts = useCompetitiveContractStore((store) => store.contracts);
  const { isLoading, error } = useBoardRefresh();
  const filter = useContractFilter();
  const now = useCurrentMinute(isActive);
  const distances = useDistancesToDepartures(contracts);
  const { types } = useContractAircraftTypes();
  const assigned = useAircraftAssignedToPlayer();
  const ownType = types.find(({ aircraft_id }) => aircraft_id === assigned?.aircraft_id);
  const shown = listShownContracts(contracts, filter, { now, ownType, distances });

  useEffect(() => (isActive ? keepBoardFresh() : undefined), [isActive]);
  const hasAircraft = assigned !== undefined;
  useEffect(() => {
    if (!hasAircraft) useContractFilter.setState({ isOwnOnly: false });
  }, [hasAircraft]);

  const boardPlace = useBoardAnimation(isActive);

  return (
    <section className="board" aria-busy={isLoading}>
      <header>
        {boardTabs}
        <div className="tools">
          <span className="hint">{t('cmp_board_subtitle')}</span>
          {error && (
            <button type="button" className="quiet" disabled={isLoading} onClick={() => void refreshBoard()}>
              {t('hc_retry')}
            </button>
          )}
        </div>
        <ContractFilters filter={filter} hasAircraft={hasAircraft} onChange={useContractFilter.setState} />
      </header>
      <section {...boardPlace} className="offers" aria-label={t('cmp_tab_competitive')}>
        {error && (
          <p className="error load-error" role="alert">
            {fill(t('cmp_load_failed'), { code: error })}
          </p>
        )}
        {shown.length === 0 && !isLoading && !error && (
          <div className="no-offers">
            <p>📭 {t('cmp_empty')}</p>
          </div>
        )}
        <ul>
          {shown.map((contract, place) => (
            <li key={contract.contract_id}>
              <ContractCard
                contract={contract}
                now={now}
                distanceNm={distances.get(contract.contract_id)}
                place={place}
                onSelect={onSelect}
              />
            </li>
          ))}
        </ul>
      </section>
    </section>
  );
};

export default CompetitiveMissionListScreen;
