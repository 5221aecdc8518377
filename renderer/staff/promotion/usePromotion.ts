/** Leads through a promotion: asks the server, plays the sound, and reveals the outcome with the sound's first chord. */
import { useEffect, useRef, useState } from 'react';
import type { EnhancementQuote } from '../../../rules/records/server/staffCalls.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { promoteWithCard, promoteWithManual, swapSkillSlot } from '../serverRequestsAboutStaff.ts';
import { playPromotionSound } from './promotionSound.ts';

const SWAP_CHIME = '/sounds/recruit/R_C_chime_recruit.mp3';

export type PromotionOutcome = 'promoted' | 'failed' | 'refused' | 'swapped' | 'not-swapped';

interface Offer {
  readonly quote: EnhancementQuote;
  /** To be called after a refusal or a failure, since the price might have changed. */
  readonly refreshQuote: () => void;
}

interface Act {
  /** The employee as they were before the promotion. The dialog shows them like this until the outcome is revealed. */
  readonly before: StaffRecord | null;
  readonly news: PromotionOutcome | null;
  /** The number of stars after a successful promotion. */
  readonly reached: number | null;
}

/** The message for each outcome of a skill exchange. If the answer is missing, another dialog has already said so. */
const swapNews = { swapped: 'swapped', refused: 'not-swapped', unanswered: null } as const;

const rest: Act = { before: null, news: null, reached: null };

export const usePromotion = (employee: StaffRecord) => {
  const { hired_id } = employee;
  const [act, setAct] = useState(rest);
  /** Identifies the latest request, and is null after the dialog has closed. Answers to older requests are ignored. */
  const attempt = useRef<symbol | null>(null);
  const stopSound = useRef<(() => void) | null>(null);

  const begin = (before: StaffRecord | null) => {
    stopSound.current?.();
    const own = Symbol('attempt');
    attempt.current = own;
    setAct({ ...rest, before });
    return () => attempt.current === own;
  };
  useEffect(
    () => () => {
      attempt.current = null;
      stopSound.current?.();
    },
    [],
  );

  return {
    ...act,
    shown: act.before ?? employee,
    promote: async (by: 'card' | 'manual', { quote, refreshQuote }: Offer) => {
      if (act.before) return;
      const isCurrent = begin(employee);
      const ask = by === 'card' ? promoteWithCard : promoteWithManual;
      const news = await ask(hired_id, quote).catch(() => 'refused' as const);
      if (!isCurrent()) return;
      if (news === 'refused' || news === 'unanswered') {
        setAct(news === 'refused' ? { ...rest, news } : rest);
        refreshQuote();
        return;
      }
      const after = useStaffStore.getState().employees.find((each) => each.hired_id === hired_id);
      stopSound.current = playPromotionSound(news, () => {
        setAct({ ...rest, news, reached: news === 'promoted' ? (after?.enhancement_tier ?? null) : null });
        if (news === 'failed') refreshQuote();
      });
    },
    swap: async (skillId: string | null, { quote, refreshQuote }: Offer): Promise<boolean> => {
      const isCurrent = begin(null);
      const outcome = await swapSkillSlot(hired_id, skillId, quote).catch(() => 'refused' as const);
      if (!isCurrent()) return false;
      setAct({ ...rest, news: swapNews[outcome] });
      const isSwapped = outcome === 'swapped';
      if (isSwapped) playSfx(SWAP_CHIME);
      else refreshQuote();
      return isSwapped;
    },
  };
};
