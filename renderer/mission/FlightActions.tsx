import { useEffect, useRef, useState } from 'react';
import { MAX_SIMULATOR_DISCONNECT_MS } from '../../rules/flight/crashJudgement.ts';
import { isCompetitivePreDeparture } from '../../rules/flight/restrictionsDuringMission.ts';
import { missionCouponNames, missionCoupons } from '../../rules/records/missionCoupons.ts';
import { mayEndCurrentFlight } from '../flight/currentFlightStage.ts';
import { isPayObstacle } from '../flight/flightHint.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { formatFlightHint, useFlightHint } from '../flight/useFlightHint.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { handleAbandon } from '../settlement/abandonCurrentMission.ts';
import { handleRealComplete } from '../settlement/priceAndReportLandedFlight.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { formatMmSs } from '../texts/durations.ts';
import { t } from '../texts/texts.ts';
import { useNow } from '../time/useNow.ts';

const Countdown = ({ since }: { readonly since: number }) => {
  const now = useNow(1000);
  const [before, after] = t('mas_sim_disconnect_warn').split('{time}');
  return (
    <>
      {before}
      {/* With the role "timer", a screen reader doesn't read the time aloud each second. */}
      <span role="timer">{formatMmSs(since + MAX_SIMULATOR_DISCONNECT_MS - now)}</span>
      {after}
    </>
  );
};

export const DisconnectWarning = () => {
  const { isCompetitive } = useShownMission();
  const since = useUnsavedFlightState((flight) => flight.disconnectSinceMs);
  if (since === null) return null;
  return (
    <p className="disconnected" role="alert">
      {/* There is no countdown for a contract, because a contract doesn't fail while the simulator is disconnected. */}
      {isCompetitive ? t('mas_sim_disconnect_contract') : <Countdown since={since} />}
    </p>
  );
};

const AbandonQuestion = ({ onBack, onClose }: { readonly onBack: () => void; readonly onClose: () => void }) => {
  const mission = useShownMission();
  const { isCompetitive, isCheckRide } = mission;
  const hasCoupons = missionCouponNames.some((coupon) => mission[missionCoupons[coupon].field]);
  const isAbandoning = useUnsavedFlightState((flight) => flight.isAbandoning);
  const cancel = useRef<HTMLButtonElement>(null);
  // The button that opened this question is gone, so the focus moves to the cancel button.
  useEffect(() => cancel.current?.focus(), []);
  return (
    <div className="abandon">
      <p>
        {isCompetitive ? (
          t('cmp_abandon_confirm')
        ) : isCheckRide ? (
          t('mas_abandon_checkride_note')
        ) : (
          <>
            {t('mas_abandon_pre')}
            <b className="warning">{t('mas_abandon_penalty')}</b>
            {t('mas_abandon_post')}
            {hasCoupons && (
              <>
                <br />
                {t('mas_abandon_coupons')}
              </>
            )}
          </>
        )}
      </p>
      <button type="button" ref={cancel} className="quiet" disabled={isAbandoning} onClick={onClose}>
        {t('mls_cancel')}
      </button>
      <button
        type="button"
        className="danger"
        disabled={isAbandoning}
        onClick={() => void handleAbandon(onBack).finally(onClose)}
      >
        {t(isAbandoning ? 'cmp_abandoning' : 'mas_abandon_yes')}
      </button>
    </div>
  );
};

/** Shows what the player has to do next. What keeps the flight from being paid is left out, because the header shows it. */
const News = () => {
  const mission = useShownMission();
  const hint = useFlightHint();
  const blockedCode = useMissionStore(({ settlementPrep }) => settlementPrep.blockedCode);
  if (hint === null || isPayObstacle(hint)) return null;
  const isBlocked = hint.textKey === 'mas_prep_blocked';
  return (
    <p className={isBlocked ? 'error' : 'hint'} role="status">
      {formatFlightHint(hint, mission)} {isBlocked && <small>{blockedCode}</small>}
    </p>
  );
};

interface Props {
  readonly isActive: boolean;
  readonly onBack: () => void;
}

/**
 * Shows the button that reports the flight to the server, or the button that gives up the mission. After the server has refused a
 * report, both buttons can be visible.
 */
export const FlightActions = ({ isActive, onBack }: Props) => {
  const mission = useShownMission();
  const [isAsking, setIsAsking] = useState(false);
  const canComplete = useMissionStore((store) => store.canComplete);
  const isCompleting = useUnsavedFlightState((flight) => flight.isCompleting);
  const isRefused = useUnsavedFlightState((flight) => flight.isReportRefused);
  const mayGiveUp = useMissionStore((store) => mayEndCurrentFlight('givenUp', store));
  const isWrongRide = useUnsavedFlightState(({ isAircraftMismatch }) => mission.isCheckRide === true && isAircraftMismatch);
  const hasCrashed = useMissionStore((store) => store.landingDetection.crashDetected === true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another mission or another screen closes the question
  useEffect(() => setIsAsking(false), [mission.id, isActive]);

  if (isAsking) return <AbandonQuestion onBack={onBack} onClose={() => setIsAsking(false)} />;
  const mayReport = !isCompetitivePreDeparture(mission) && (canComplete || isCompleting) && !isWrongRide;
  // A crash ends the mission by itself, so there is nothing to give up.
  const isEnding = hasCrashed && !mission.isCheckRide;
  return (
    <div className="flight-actions">
      {mayReport && (
        <button type="button" className="primary" disabled={isCompleting} onClick={() => void handleRealComplete()}>
          {t('mas_complete_btn')}
        </button>
      )}
      {(isRefused || (mayGiveUp && !mayReport && !isEnding)) && (
        <button type="button" className="quiet" onClick={() => setIsAsking(true)}>
          {t('mas_abandon_btn')}
        </button>
      )}
      <News />
    </div>
  );
};
