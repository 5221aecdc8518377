import { useEffect, useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { ferrySpeedKts } from '../../rules/fleet/ferry.ts';
import { estimateAiHubMoveDurations, hubMoveDurationMs } from '../../rules/fleet/timeToMoveAircraftToHub.ts';
import type { AiMissionRow } from '../../rules/records/autonomousMissions.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { useAircraftCatalogue, useAirports } from '../state/referenceData.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatMmSs } from '../texts/durations.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { adaptKoreanParticle, fill, joinSentences, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { useOwnedAircraftFacts } from './aircraftCrewAndMaintenance.ts';
import { changeAircraftStateWithToast, isMoveToHubStillPossible, moveToHubNow } from './fleetMoves.ts';
import { type AircraftMoveToHub, closeHangarDialog } from './hangarStore.ts';

/**
 * Estimates how long the flight to the hub takes: `nowMs` if the aircraft leaves now, `reservedMs` if it leaves after its crew's
 * mission. Both are undefined while the data is loading, and null when the time can't be computed.
 */
const useEstimate = (aircraft: OwnedAircraft, hub: string, mission: AiMissionRow | undefined) => {
  const airports = useAirports();
  const types = useAircraftCatalogue((catalogue) => catalogue.types);
  const needed = mission ? [mission.from_icao, mission.to_icao, hub] : [aircraft.parked_icao, hub];
  if (!types || needed.some((icao) => airports[icao] === undefined)) return { nowMs: undefined, reservedMs: undefined };
  const type = types.find(({ aircraft_id }) => aircraft_id === aircraft.aircraft_id);
  const speed = ferrySpeedKts(type?.cruise_speed_kts, aircraft.category);
  const known = new Map(needed.flatMap((icao) => (airports[icao] ? [[icao, airports[icao]] as const] : [])));
  if (mission) return estimateAiHubMoveDurations(mission, hub, known, speed);
  const [from, to] = [known.get(aircraft.parked_icao), known.get(hub)];
  return { nowMs: from && to ? hubMoveDurationMs(from, to, speed) : null, reservedMs: null };
};

const formatEstimate = (ms: number | null | undefined, unknown = '—'): string => {
  if (ms === undefined) return t('mkt_calculating');
  return ms === null ? unknown : formatMmSs(ms);
};

interface ChoicesProps {
  readonly aircraft: OwnedAircraft;
  readonly mission: AiMissionRow;
  readonly estimate: ReturnType<typeof useEstimate>;
  readonly onNow: () => void;
}

/**
 * Asks what to do with an aircraft whose crew is on a mission: move it to the hub now, move it after the mission, or let it wait
 * where the mission ends.
 */
const Choices = ({ aircraft, mission, estimate, onNow }: ChoicesProps) => {
  const pct = Math.round(Math.min(1, mission.elapsed_sec / Math.max(1, mission.total_sec)) * 100);
  const reserve = () => {
    const done = ['hgr_toast_after_mission', '📅'] as const;
    if (changeAircraftStateWithToast(aircraft.id, 'RESERVE_HUB_MOVE', done, 'hgr_hubmove_failed')) closeHangarDialog();
  };
  const wait = () => {
    const done = ['hgr_toast_wait_after_mission', '⏸'] as const;
    if (changeAircraftStateWithToast(aircraft.id, 'WAIT_AFTER_MISSION', done, 'hgr_wait_after_mission_failed'))
      closeHangarDialog();
  };
  return (
    <>
      <p>
        <strong>{aircraft.name}</strong>
        {joinSentences(adaptKoreanParticle(aircraft.name, t('hgr_hubmove_ai_active')), t('hgr_hubmove_how'))}
      </p>
      <p className="hint">
        {fill(t('hgr_hubmove_progress'), { pct })} · {t('hgr_hubmove_no_reward')}
      </p>
      <div className="hub-choices">
        <ServerButton onClick={onNow}>
          {t('hgr_hubmove_now')} ({formatEstimate(estimate.nowMs)})<small>{t('hgr_hubmove_now_sub')}</small>
        </ServerButton>
        <button type="button" onClick={reserve}>
          {t('hgr_hubmove_reserve')} ({formatEstimate(estimate.reservedMs)})<small>{t('hgr_hubmove_reserve_sub')}</small>
        </button>
        <button type="button" onClick={wait}>
          {t('hgr_hubmove_wait')}
          <small>{t('hgr_hubmove_wait_sub')}</small>
        </button>
      </div>
      <footer>
        <button type="button" className="quiet" onClick={closeHangarDialog}>
          {t('hgr_cancel')}
        </button>
      </footer>
    </>
  );
};

interface QuestionProps extends Omit<ChoicesProps, 'mission' | 'onNow'> {
  readonly hub: string;
  readonly mission: AiMissionRow | undefined;
  readonly onConfirm: () => void;
}

const Question = ({ aircraft, hub, mission, estimate, onConfirm }: QuestionProps) => {
  const places = { from: msfsAirportCode(aircraft.parked_icao), to: msfsAirportCode(hub) };
  const time = formatEstimate(estimate.nowMs, t('hgr_hubmove_time_unavailable'));
  return (
    <>
      <p>{mission ? t('hgr_hubmove_now_confirm') : fill(t('hgr_hubmove_parked_confirm'), places)}</p>
      {!mission && (
        <dl>
          <dt>{t('hgr_coupon_cost_lbl')}</dt>
          <dd>$0</dd>
          <dt>{t('mds_est_time')}</dt>
          <dd>{time}</dd>
        </dl>
      )}
      <footer>
        <button type="button" className="quiet" onClick={closeHangarDialog}>
          {t('hgr_cancel')}
        </button>
        <ServerButton className="primary" disabled={!mission && typeof estimate.nowMs !== 'number'} onClick={onConfirm}>
          {t('hgr_hubmove_confirm_btn')}
        </ServerButton>
      </footer>
    </>
  );
};

interface Props {
  readonly aircraft: OwnedAircraft;
  readonly asked: AircraftMoveToHub;
}

export const MoveAircraftToHubDialog = ({ aircraft, asked }: Props) => {
  const { hubIcao: hub } = asked;
  const facts = useOwnedAircraftFacts(aircraft);
  const { crewMission: mission } = facts;
  const captain = useStaffStore(({ employees }) => employees.find(({ hired_id }) => hired_id === mission?.pilot_hired_id));
  const [stage, setStage] = useState<'choice' | 'question' | 'requesting'>(mission ? 'choice' : 'question');
  const estimate = useEstimate(aircraft, hub, mission);
  const isBusy = stage === 'requesting';
  const isOver = !isBusy && !isMoveToHubStillPossible(asked, facts);
  useEffect(() => {
    if (isOver) closeHangarDialog();
  }, [isOver]);

  const move = async () => {
    setStage('requesting');
    if (await moveToHubNow(asked)) closeHangarDialog();
    else setStage('question');
  };
  const name = (captain && getEmpName(captain)) ?? t('hgr_hubmove_captain_fallback');
  return (
    <Dialog label={t('hgr_hubmove_title')} onDismiss={isBusy ? undefined : closeHangarDialog}>
      <h2>{t('hgr_hubmove_title')}</h2>
      {isBusy && <p aria-busy>{mission ? fill(t('hgr_hubmove_requesting'), { name }) : t('map_move_pending')}</p>}
      {stage === 'choice' && mission && (
        <Choices aircraft={aircraft} mission={mission} estimate={estimate} onNow={() => setStage('question')} />
      )}
      {stage === 'question' && (
        <Question aircraft={aircraft} hub={hub} mission={mission} estimate={estimate} onConfirm={() => void move()} />
      )}
    </Dialog>
  );
};
