import { useEffect, useState } from 'react';
import { type GachaResult, getPresentationGrade } from './gachaResultsAsShown.ts';
import { GRADES, isHighGrade, playRecruitSound } from './gradeAndRoleLooks.ts';
import { useRecruitment } from './recruitmentStore.ts';

/** The steps in which a result appears. Its texts and buttons follow in the last step, "done". */
type Phase = 'flash' | 'card' | 'done';

/** Lets the result of a single draw appear in steps. The results of a larger draw appear immediately. */
export const useResultAnimation = (result: GachaResult): Phase => {
  const isSingle = useRecruitment(({ screen }) => screen === 'result');
  const [phase, setPhase] = useState<Phase>(isSingle ? 'flash' : 'done');
  const { type } = result;
  // Money appears as quickly as a person of the lowest grade.
  const grade = type === 'cash' ? 'C' : getPresentationGrade(result);
  useEffect(() => {
    if (type === 'employee') playRecruitSound(isHighGrade(grade));
    if (!isSingle) return;
    const { flashMs, cardMs } = GRADES[grade];
    const timers = [setTimeout(setPhase, Math.max(50, flashMs), 'card'), setTimeout(setPhase, flashMs + cardMs, 'done')];
    return () => timers.forEach(clearTimeout);
  }, [type, grade, isSingle]);
  return phase;
};
