import { Fragment } from 'react';
import { type MissionBoardKind, showMissionList, useMissionTab } from '../state/missionTab.ts';
import { type TextKey, t } from '../texts/texts.ts';

const boards: Readonly<Record<MissionBoardKind, TextKey>> = { general: 'cmp_tab_general', competitive: 'cmp_tab_competitive' };

/** Switches between the company's own offers and the contracts that are open to every company. */
export const MissionBoardTabs = () => {
  const shown = useMissionTab(({ board }) => board);
  return (
    <div className="tabs" role="tablist">
      {(Object.keys(boards) as MissionBoardKind[]).map((board, place) => (
        <Fragment key={board}>
          {place > 0 && <i aria-hidden>|</i>}
          <button type="button" role="tab" aria-selected={board === shown} onClick={() => showMissionList(board)}>
            {t(boards[board])}
          </button>
        </Fragment>
      ))}
    </div>
  );
};
