import { useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { cancelCheckRide } from '../flight/cancelCheckRide.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useAirport } from '../state/referenceData.ts';
import { fill, t } from '../texts/texts.ts';

const Place = ({ icao }: { readonly icao: string }) => {
  const airport = useAirport(icao);
  return (
    <span>
      <b>{msfsAirportCode(icao)}</b>
      <small>{airport?.name ?? '…'}</small>
    </span>
  );
};

interface Props {
  readonly ride: CheckRideStatus['mission'];
  readonly onGo: () => void;
}

/** Shows the check ride under way. Cancelling takes two clicks, because it can't be undone. */
export const ActiveRide = ({ ride, onGo }: Props) => {
  const { departureIcao, arrivalIcao, ratingName } = ride;
  const [isAsking, setIsAsking] = useState(false);
  const hasOtherMission = useMissionStore(({ activeMission }) => activeMission !== null && !activeMission.isCheckRide);
  const cancel = () => {
    setIsAsking(!isAsking);
    if (isAsking) cancelCheckRide().catch((error) => console.error('[check ride]', error));
  };
  return (
    <section className="active-ride">
      <strong>{fill(t('crm_active_badge'), { name: ratingName })}</strong>
      <p className="route">
        <Place icao={departureIcao} />
        <i aria-hidden>→</i>
        <Place icao={arrivalIcao} />
      </p>
      {hasOtherMission && <p className="hint">{t('mds_already_active')}</p>}
      <div>
        {/* The question is a new button, which doesn't have the focus. So another press of Enter doesn't cancel the ride. */}
        <button key={String(isAsking)} type="button" className={isAsking ? 'danger' : 'quiet'} onClick={cancel}>
          {t(isAsking ? 'crm_cancel_confirm' : 'crm_cancel')}
        </button>
        <button type="button" className="primary" disabled={hasOtherMission} onClick={onGo}>
          {t('crm_go_mission')}
        </button>
      </div>
    </section>
  );
};
