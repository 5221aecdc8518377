import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { compareAircraft, SORT_MODES } from '../../rules/fleet/aircraftSorting.ts';
import { hasMaintenanceWaitingAircraft, isAircraftOnAir } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { useMissionPhase, useMissionStore } from '../state/missionStore.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { LongList } from '../widgets/LongList.tsx';
import { type FleetFilter, setFleetFilter, sortBy, useHangar } from './hangarStore.ts';
import { OwnedAircraftCard } from './OwnedAircraftCard.tsx';

type Lists = Readonly<Record<FleetFilter, readonly OwnedAircraft[]>>;

const useLists = (): Lists => {
  const { sortMode, sortDir } = useHangar();
  const fleet = usePlayerStore((player) => player.aircraft);
  const icao = usePlayerStore((player) => player.currentAirportIcao);
  const hub = usePlayerStore((player) => player.hubIcaos[0]);
  const assigned = usePlayerStore((player) => player.assignedAircraftId);
  const mission = useMissionStore((store) => store.activeMission);
  const phase = useMissionStore((store) => store.phase);
  const now = getUtcNow();
  const all = fleet.toSorted((a, b) => compareAircraft(a, b, sortMode, sortDir, now));
  const isOnAir = (aircraft: OwnedAircraft) => isAircraftOnAir(aircraft, mission, phase);
  const parkedAt = (place: string | undefined) => all.filter((each) => each.parked_icao === place && !isOnAir(each));
  return {
    all,
    local: parkedAt(icao),
    hub: parkedAt(hub),
    onair: all.filter(isOnAir),
    mine: all.filter(({ id }) => id === assigned),
  };
};

const useSummary = (view: FleetFilter, lists: Lists): string => {
  const current = msfsAirportCode(usePlayerStore((player) => player.currentAirportIcao));
  const hub = usePlayerStore((player) => player.hubIcaos[0]);
  const isElsewhere = usePlayerStore(({ currentAirportIcao, hubIcaos }) => currentAirportIcao !== hubIcaos[0]);
  const n = lists[view].length;
  const total = lists.all.length;
  switch (view) {
    case 'local': {
      const parked = fill(t('hgr_parked_n'), { icao: current, n });
      return n < total ? `${parked} ${fill(t('hgr_total_parens'), { n: total })}` : parked;
    }
    case 'hub': {
      const parked = fill(t('hgr_parked_n'), { icao: msfsAirportCode(hub || t('hgr_hub_none')), n });
      return isElsewhere ? `${parked} · ${t('hgr_remote')}` : parked;
    }
    case 'onair':
      return fill(t('hgr_onair_n'), { n });
    case 'mine':
      return n > 0 ? fill(t('hgr_mine_cur_loc'), { icao: current }) : t('hgr_no_assigned');
    case 'all':
      return fill(t('hgr_total_owned'), { n });
  }
};

const Empty = ({ view }: { readonly view: FleetFilter }) => {
  const hasHub = usePlayerStore((player) => player.hubIcaos.length > 0);
  const texts = {
    local: t('hgr_empty_local'),
    hub: t(hasHub ? 'hgr_empty_hub_ac' : 'hgr_empty_hub_none'),
    onair: t('hgr_empty_onair'),
    mine: `${t('hgr_empty_mine')}\n${t('hgr_empty_mine_hint')}`,
    all: t('hgr_empty_all'),
  };
  return <p className="fleet-empty lines">{texts[view]}</p>;
};

const Views = ({ lists, isLocalBlocked }: { readonly lists: Lists; readonly isLocalBlocked: boolean }) => {
  const view = useHangar((hangar) => hangar.view);
  const hub = usePlayerStore((player) => player.hubIcaos[0] ?? null);
  const employees = useStaffStore((staff) => staff.employees);
  const { activeMission, phase } = useMissionPhase();
  const isWorkWaiting = hasMaintenanceWaitingAircraft(lists.hub, employees, hub, activeMission, phase);
  const button = (each: FleetFilter) => (
    <button
      key={each}
      type="button"
      role="tab"
      aria-selected={view === each}
      disabled={each === 'local' && isLocalBlocked}
      title={each === 'local' && isLocalBlocked ? t('hgr_local_tab_blocked') : undefined}
      onClick={() => setFleetFilter(each)}
    >
      {t(`hgr_tab_${each}`)} <small>{lists[each].length}</small>
      {each === 'hub' && isWorkWaiting && <b className="alert">!</b>}
    </button>
  );
  return (
    <div className="tabs" role="tablist">
      {(['local', 'hub', 'onair'] as const).map(button)}
      <span />
      {(['mine', 'all'] as const).map(button)}
    </div>
  );
};

const Order = () => {
  const { sortMode, sortDir } = useHangar();
  return (
    <div className="order">
      {SORT_MODES.map((mode) => (
        <button key={mode} type="button" aria-pressed={mode === sortMode} onClick={() => sortBy(mode)}>
          {t(`hgr_sort_${mode}`)} {mode === sortMode && (sortDir === 'asc' ? '▲' : '▼')}
        </button>
      ))}
    </div>
  );
};

const Fleet = ({ shown }: { readonly shown: readonly OwnedAircraft[] }) => (
  <ul className="fleet">
    <LongList rows={shown}>{(aircraft) => <OwnedAircraftCard key={aircraft.id} aircraft={aircraft} />}</LongList>
  </ul>
);

export const HangarPanel = ({ isLocalBlocked }: { readonly isLocalBlocked: boolean }) => {
  const view = useHangar((hangar) => hangar.view);
  const order = useHangar(({ sortMode, sortDir }) => `${sortMode} ${sortDir}`);
  const lists = useLists();
  const summary = useSummary(view, lists);
  return (
    <section className="room-panel hangar-panel panel">
      <header>
        <h1>{t('hgr_title')}</h1>
        <Views lists={lists} isLocalBlocked={isLocalBlocked} />
        <div className="summary">
          <p>{summary}</p>
          {view !== 'mine' && <Order />}
        </div>
      </header>
      {lists[view].length > 0 ? (
        // The `key` makes the list start at the top when the player chooses another view or order.
        <Fleet key={`${view} ${order}`} shown={lists[view]} />
      ) : (
        <Empty view={view} />
      )}
    </section>
  );
};
