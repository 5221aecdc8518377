import type { MissionAircraftClass, MissionOffer } from '../../rules/records/mission.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { t } from '../texts/texts.ts';

const classes: readonly MissionAircraftClass[] = ['Single', 'Multi', 'Jet', 'Airliner', 'Airliner'];

/** Turns the check ride that the player has paid for into an offer. */
export const checkRideOffer = ({ mission }: CheckRideStatus): MissionOffer => {
  const { ratingIndex, ratingName, departureIcao, arrivalIcao, offerToken } = mission;
  return {
    id: `check-ride-${ratingIndex}`,
    title: `${ratingName}${t('mls_rating_exam')}`,
    description: `${ratingName}${t('mls_rating_desc')}`,
    departure: departureIcao,
    arrival: arrivalIcao,
    reward: 0,
    missionType: 'Training',
    aircraftCategory: classes[ratingIndex] ?? 'Single',
    isCheckRide: true,
    checkRideRatingIndex: ratingIndex,
    ...(offerToken && { token: offerToken }),
  };
};
