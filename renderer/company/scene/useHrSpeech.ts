/** What the HR officer says: first about the company, then whatever comes to mind. */
import { useEffect, useRef, useState } from 'react';
import { OFFICE_LEVELS } from '../../../rules/fleet/officeLevels.ts';
import { calcSalary, getOverdueMonths, getPayMultiplier } from '../../../rules/staff/pay.ts';
import { useStaffStore } from '../../employees/staffStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { type DialogueContext, findOccasion, pickRandom, resolveDialogue } from '../../texts/characters/dialogue.ts';
import { HR_DIALOGUES } from '../../texts/characters/lines/hr.ts';

const SHOWN_MS = 4000;
const FADE_MS = 300;
const ROOM_WITHOUT_OFFICE = 5;

interface Speech {
  readonly text: string;
  /** It stays until the player has read it. */
  readonly isNews?: boolean;
  readonly isFading?: boolean;
}

const describeCompany = (): DialogueContext => {
  const { employees } = useStaffStore.getState();
  const { balance, aircraft, officeLevel } = usePlayerStore.getState();
  const now = Date.now();
  const salaries = employees.map((one) => Math.round(calcSalary(one.current_rating, one.grade) * getPayMultiplier(one)));
  return {
    staff: {
      hasStrike: employees.some(({ status }) => status === 'STRIKE'),
      hasOverdue: employees.some(({ last_paid_date }) => getOverdueMonths(last_paid_date, { now }) > 0),
      hasLowLoyalty: false,
      hasInactive: employees.some(({ status }) => status === 'UNASSIGNED'),
    },
    finance: { balance, weeklyExpense: salaries.reduce((sum, salary) => sum + salary, 0) },
    aircraftSlot: {
      used: aircraft.length,
      capacity: OFFICE_LEVELS.find(({ level }) => level === officeLevel)?.capacityUnits ?? ROOM_WITHOUT_OFFICE,
    },
  };
};

export const useHrSpeech = () => {
  const [said, setSaid] = useState<Speech | null>(null);
  const openings = useRef(-1);
  const answers = useRef(-1);

  useEffect(() => {
    const context = describeCompany();
    const text = resolveDialogue(HR_DIALOGUES, context, openings);
    setSaid({ text, isNews: findOccasion(HR_DIALOGUES, context) !== undefined });
  }, []);
  useEffect(() => {
    if (!said || (said.isNews && !said.isFading)) return;
    const next = said.isFading ? null : { ...said, isFading: true };
    const timer = setTimeout(() => setSaid(next), said.isFading ? FADE_MS : SHOWN_MS);
    return () => clearTimeout(timer);
  }, [said]);

  return {
    said,
    answerClick: () => setSaid({ text: pickRandom(HR_DIALOGUES.CLICK, answers) }),
    dismissBubble: () => setSaid((speech) => speech && { ...speech, isFading: true }),
  };
};
