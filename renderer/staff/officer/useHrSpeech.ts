/** Chooses what the HR officer says: first something about the company, then a random line for each click. */
import { useEffect, useRef } from 'react';
import { getOfficeAircraftCapacity, officeWeeklyRent } from '../../../rules/company/officeLevels.ts';
import type { AirportType } from '../../../rules/records/airports.ts';
import { getOverdueMonths, weeklyPayroll } from '../../../rules/staff/salaries.ts';
import { type DialogueContext, findOccasionLines, pickRandom, resolveDialogue } from '../../characters/chooseDialogueLine.ts';
import { HR_DIALOGUES } from '../../characters/lines/hrAndLeaderboard.ts';
import { useFadingSpeech } from '../../characters/useFadingSpeech.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { getUtcNow } from '../../time/utcTime.ts';
import { useWeatherScene } from '../../weather/weatherScene.ts';

type Screen = 'staff' | 'company';

/** Describes the company for the HR officer's remarks. Only on the staff screen do the expenses include the office's rent. */
const describeCompany = (screen: Screen, hubType: AirportType | null): DialogueContext => {
  const { employees } = useStaffStore.getState();
  const { balance, aircraft, officeLevel } = usePlayerStore.getState();
  const now = getUtcNow();
  const rent = screen === 'staff' ? officeWeeklyRent(officeLevel, aircraft.length, hubType) : 0;
  return {
    staff: {
      hasStrike: employees.some(({ status }) => status === 'STRIKE'),
      hasOverdue: employees.some(({ last_paid_date }) => getOverdueMonths(last_paid_date, { now }) > 0),
      hasLowLoyalty: false,
      hasInactive: employees.some(({ status }) => status === 'UNASSIGNED'),
    },
    finance: { balance, weeklyExpense: weeklyPayroll(employees) + rent },
    aircraftSlot: {
      // An office has room for a certain number of aircraft, whatever their size, so the aircraft only have to be counted.
      used: aircraft.length,
      capacity: getOfficeAircraftCapacity(officeLevel),
    },
  };
};

export const useHrSpeech = (screen: Screen) => {
  const { airport } = useWeatherScene().hub;
  const { said, say, dismiss } = useFadingSpeech();
  const openings = useRef(-1);
  const answers = useRef(-1);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the HR officer greets the player only once, when the screen opens
  useEffect(() => {
    const context = describeCompany(screen, airport.type);
    const text = resolveDialogue(HR_DIALOGUES, context, openings);
    say({ text, isNews: findOccasionLines(HR_DIALOGUES, context) !== undefined });
  }, []);

  return { said, answerClick: () => say({ text: pickRandom(HR_DIALOGUES.CLICK, answers) }), dismissBubble: dismiss };
};
