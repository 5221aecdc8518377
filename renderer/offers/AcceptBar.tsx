import { useEffect, useState } from 'react';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { showActiveMission } from '../state/missionTab.ts';
import { useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { t } from '../texts/texts.ts';
import { acceptErrorText, acceptOffer, findRunningAcceptance, type OfferToAccept, tellOfferRefusal } from './acceptOffer.ts';
import { useAcceptObstacle } from './useAcceptObstacle.ts';

interface Props {
  readonly offer: MissionOffer;
  readonly distNm: number | null;
  /**
   * What is sent when the player accepts the offer. Null while the airports aren't loaded, or when the player has boarded no
   * aircraft.
   */
  readonly acceptance: OfferToAccept | null;
}

/** Shows the button that accepts the offer, and why it can't be pressed. */
export const AcceptBar = ({ offer, distNm, acceptance }: Props) => {
  const { id } = offer;
  const activeId = useMissionStore(({ activeMission }) => activeMission?.id);
  const inFlightId = useMissionStore(({ acceptanceInFlightId }) => acceptanceInFlightId);
  const obstacle = useAcceptObstacle(offer, distNm);
  const isOnline = useServerOnline();
  const [error, setError] = useState<string | null>(null);

  useEffect(() => {
    // If the player has accepted this offer, closed its details and opened them again, the acceptance may still be under way.
    void findRunningAcceptance(id)?.then(setError);
    // An acceptance that had to wait for the server may fail long after the click.
    return window.v1API.onMissionAcceptanceState((status) => {
      if (status.state === 'FAILED' && status.missionId === id) setError(acceptErrorText(status.code, status.message));
    });
  }, [id]);

  if (activeId === id) {
    return (
      <footer>
        <button type="button" className="primary" onClick={() => showActiveMission()}>
          {t('mds_active_btn')}
        </button>
      </footer>
    );
  }
  const accept = async () => {
    if (!acceptance) return;
    setError(null);
    const reason = await acceptOffer(acceptance);
    setError(reason);
    if (reason) tellOfferRefusal(id, reason);
  };
  const isAccepting = inFlightId === id;
  const isOtherUnanswered = inFlightId !== null && !isAccepting;
  const problem = activeId ? t('mds_already_active') : (obstacle ?? error);
  return (
    <footer>
      <div>
        {problem && (
          <p className="error lines" role="alert">
            ⚠ {problem}
          </p>
        )}
        {isOtherUnanswered && <p className="hint">{t('mds_other_accepting')}</p>}
        {!isOnline && <p className="hint">{t('hud_server_offline_hint')}</p>}
      </div>
      <button
        type="button"
        className="primary"
        disabled={Boolean(activeId) || inFlightId !== null || obstacle !== null || !acceptance}
        onClick={accept}
      >
        {t(isAccepting ? 'mds_accepting' : 'mds_accept')}
      </button>
    </footer>
  );
};
