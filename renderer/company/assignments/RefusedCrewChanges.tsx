import { usePendingCrewAssignStore } from '../../state/crewChanges.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { discardDraft } from './crewDraft.ts';

/** The texts that explain why seats couldn't be changed. A code that isn't listed is shown as it is. */
const reasons: Readonly<Partial<Record<string, TextKey>>> = {
  MISSION_CREW_LOCKED: 'cp_assign_blocked_onair',
  CREW_LOCKED: 'cp_assign_blocked_onair',
  CREW_IN_FLIGHT: 'cp_assign_blocked_onair',
  CREW_IN_AI_MISSION: 'cp_assign_blocked_onair',
  HUB_RETURN_PENDING: 'cp_assign_blocked_onair',
  AIRCRAFT_NOT_AVAILABLE: 'mds_err_ac_unavailable',
  CREW_INVALID: 'mds_err_crew_invalid',
  PILOT_RATING: 'cp_rating_fail_lbl',
  INSUFFICIENT_FUNDS: 'cp_no_balance',
  NETWORK_ERROR: 'srv_action_locked',
  EMPLOYEE_ASSIGN_BATCH_TRANSPORT_FAILED: 'srv_action_locked',
};

const describe = (code: string): string => {
  const reason = Object.hasOwn(reasons, code) ? reasons[code] : undefined;
  return reason ? t(reason) : code;
};

/** Shows the crew changes that the server refused. Dismissing the message puts everybody back into their old seats. */
export const RefusedCrewChanges = () => {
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
      <button type="button" className="quiet" onClick={discardDraft}>
        {t('cp_crew_batch_dismiss')}
      </button>
    </div>
  );
};
