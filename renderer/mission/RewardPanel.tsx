import { useEffect } from 'react';
import { canComputeRewardWithoutServer } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { resolveMissionDispatcher } from '../../rules/missions/bestDispatcherForMission.ts';
import { feesExceedPay, previewMissionReward } from '../../rules/missions/rewardPreview.ts';
import { resolveFlightCrew } from '../flight/flightCrew.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionAircraftCapabilities } from '../flight/useMissionAircraftCapabilities.ts';
import { useDistanceBetweenAirports, useShownMission } from '../flight/useShownMission.ts';
import { WeeklyFee } from '../offers/RewardLines.tsx';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { dollars, percent } from '../texts/amounts.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { FactRow } from '../widgets/FactRow.tsx';

/** Returns the expected pay. Returns null until both airports are known, and for a mission that only the server can price. */
const usePreview = () => {
  const mission = useShownMission();
  const capabilities = useMissionAircraftCapabilities();
  const distanceNm = useDistanceBetweenAirports();
  const departure = useUnsavedFlightState((flight) => flight.departure);
  const arrival = useUnsavedFlightState((flight) => flight.arrival);
  const playerLevel = usePlayerStore((player) => player.level);
  const employees = useStaffStore((staff) => staff.employees);
  const { captain, copilot } = resolveFlightCrew(mission, employees);
  if (!departure || !arrival || !distanceNm || !canComputeRewardWithoutServer(mission)) return null;
  const dispatcher = resolveMissionDispatcher(mission, employees);
  const crew = { captain, copilot, dispatcher, playerLevel };
  const preview = previewMissionReward(
    {
      mission,
      distanceNm,
      departure,
      arrival,
      type: { ...capabilities, category: capabilities.rewardCategory },
      ...capabilities,
      ...crew,
    },
    { now: getUtcNow() },
  );
  return { ...preview, copilotName: copilot ? getEmpName(copilot) : '' };
};

const Bonus = ({
  text,
  rate = 0,
  amount,
  name = '',
}: {
  text: TextKey;
  rate?: number;
  amount: number;
  name?: string | undefined;
}) => amount > 0 && <FactRow name={fill(t(text), { pct: percent(rate), name }).trim()}>+{dollars(amount)}</FactRow>;

const CheckRideNote = () => (
  <section className="flight-reward">
    <h2>{t('mas_checkride_settlement_title')}</h2>
    <p>{t('mas_checkride_settlement_body')}</p>
    <p>
      {t('mas_checkride_settlement_reward')} <b>{t('mas_checkride_settlement_reward_value')}</b>
    </p>
  </section>
);

const Preview = () => {
  const preview = usePreview();
  const isLoss = preview !== null && feesExceedPay(preview);
  return (
    <dl className="flight-reward">
      <FactRow name={t('mas_reward_base')}>{preview && preview.base > 0 ? dollars(preview.base) : t('mas_dist_calc')}</FactRow>
      {preview && (
        <>
          <Bonus text="reward_airport" amount={preview.airportBonus} />
          <Bonus text="mas_reward_region" {...preview.region} />
          <Bonus text="reward_user_pilot" {...preview.player} />
          <Bonus text="reward_ai_captain" {...preview.captain} />
          <Bonus text="reward_ai_copilot" {...preview.copilot} name={preview.copilotName} />
          <Bonus text="mas_reward_disp" {...preview.dispatcher} />
        </>
      )}
      <FactRow name={t('mas_reward_fuel')}>{preview ? `−${dollars(preview.fuelCost)}` : '—'}</FactRow>
      {preview && <WeeklyFee text="mas_reward_landing" amount={preview.landingFee} isLoss={isLoss} />}
      {preview && preview.lightingFee > 0 && (
        <WeeklyFee text="mas_reward_lighting" amount={preview.lightingFee} isLoss={isLoss} />
      )}
    </dl>
  );
};

const Total = () => {
  const mission = useShownMission();
  const preview = usePreview();
  const liveNet = preview?.net;
  const net = liveNet ?? mission.expectedNetProfit ?? null;
  useEffect(() => {
    const { activeMission, freezeExpectedReward } = useMissionStore.getState();
    if (liveNet !== undefined && activeMission?.id === mission.id) freezeExpectedReward({ netProfit: liveNet });
  }, [mission.id, liveNet]);
  return (
    <dl className="flight-total">
      <FactRow name={t('reward_net')} className={net !== null && net < 0 ? 'loss' : ''}>
        {net === null ? '—' : dollars(net).replace('-', '−')}
      </FactRow>
    </dl>
  );
};

/** Shows the expected pay and costs of the flight or, for a check ride, a note about its reward. */
export const RewardPanel = () => (useShownMission().isCheckRide ? <CheckRideNote /> : <Preview />);

/** Shows the expected profit below the rows of `RewardPanel`, where it is always visible. */
export const RewardTotal = () => (useShownMission().isCheckRide ? null : <Total />);
