/** The course of a promotion: the server is asked, a sound builds up, and with its chord the player sees what became of it. */
import { useEffect, useRef, useState } from 'react';
import type { EnhancementQuote } from '../../../rules/records/server/staffCalls.ts';
import { playSfx } from '../../sound/soundEffects.ts';
import type { StaffRecord } from '../../state/employeeRecord.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { promoteWithCard, promoteWithManual, swapSkillSlot } from '../training.ts';
import { playPromotionSound } from './promotionSound.ts';

const SWAP_CHIME = '/sounds/recruit/R_C_chime_recruit.mp3';

export type PromotionNews = 'promoted' | 'failed' | 'refused' | 'swapped' | 'not-swapped';

interface Offer {
  readonly quote: EnhancementQuote;
  /** After a refusal or a failure the price may be another one. */
  readonly refreshQuote: () => void;
}

interface Act {
  /** As he was before. Until the chord nobody sees what has changed. */
  readonly before: StaffRecord | null;
  readonly news: PromotionNews | null;
  /** Stars that he has just reached. */
  readonly reached: number | null;
}

/** Of a missing answer the player has read elsewhere. */
const swapNews = { swapped: 'swapped', refused: 'not-swapped', unanswered: null } as const;

const rest: Act = { before: null, news: null, reached: null };

export const usePromotion = (employee: StaffRecord) => {
  const { hired_id } = employee;
  const [act, setAct] = useState(rest);
  /** The newest attempt. An answer to another one, or after the dialog has closed, changes nothing here. */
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
