import { usePendingCrewAssignStore } from '../../state/crewCommit.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { dropDraft } from './crewDraft.ts';

/** Any other reason is told by its code. */
const reasons: Readonly<Partial<Record<string, TextKey>>> = {
  MISSION_CREW_LOCKED: 'cp_assign_blocked_onair',
  CREW_LOCKED: 'cp_assign_blocked_onair',
  CREW_IN_FLIGHT: 'cp_assign_blocked_onair',
  CREW_IN_AI_MISSION: 'cp_assign_blocked_onair',
  PILOT_RATING: 'cp_rating_fail_lbl',
  INSUFFICIENT_FUNDS: 'cp_no_balance',
  NETWORK_ERROR: 'srv_action_locked',
  EMPLOYEE_ASSIGN_BATCH_TRANSPORT_FAILED: 'srv_action_locked',
};

const describe = (code: string): string => {
  const reason = Object.hasOwn(reasons, code) ? reasons[code] : undefined;
  return reason ? t(reason) : code;
};

/** What the server refused. To dismiss it puts everybody back where he sat. */
export const CrewRefusal = () => {
  const failures = usePendingCrewAssignStore(({ lastFailure }) => lastFailure?.failures);
  const fleet = usePlayerStore(({ aircraft }) => aircraft);
  if (!failures) return null;
  const nameOf = (aircraftId: number) => fleet.find(({ id }) => id === aircraftId)?.short_name ?? '?';
  return (
    <div className="refusal" role="alert">
      <div>
        {t('cp_crew_batch_failed')}
        <ul>
          {failures.map(({ aircraftLocalId, code }) => (
            <li key={`${aircraftLocalId} ${code}`} title={code}>
              {aircraftLocalId !== null && `${nameOf(aircraftLocalId)} — `}
              {describe(code)}
            </li>
          ))}
        </ul>
      </div>
      <button type="button" className="quiet" onClick={dropDraft}>
        {t('cp_crew_batch_dismiss')}
      </button>
    </div>
  );
};
