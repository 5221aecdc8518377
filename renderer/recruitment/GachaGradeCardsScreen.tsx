import type { CSSProperties } from 'react';
import { t } from '../texts/texts.ts';
import { buildPresentationOrder, getPresentationGrade, resultKey } from './gachaResultsAsShown.ts';
import { NextButton } from './NextButton.tsx';
import './gradeCards.css';
import { gradeCssVars } from './gradeAndRoleLooks.ts';
import { showNextScreen, useRecruitment } from './recruitmentStore.ts';

/** Shows a card for each result, face down. Only the card's colour reveals the grade. */
export const GachaGradeCardsScreen = () => {
  const results = useRecruitment((recruitment) => recruitment.results);
  return (
    <section className="grade-cards">
      <h2>{t('gacha_cards_title')}</h2>
      <p>{t(results.length > 1 ? 'gacha_cards_subtitle_multi' : 'gacha_cards_subtitle_single')}</p>
      <ol className={results.length > 1 ? '' : 'single'}>
        {buildPresentationOrder(results).map((result, index) => {
          const grade = getPresentationGrade(result);
          return (
            <li
              key={resultKey(result, index)}
              className={grade.toLowerCase()}
              style={{ ...gradeCssVars(grade), '--delay': `${index * 100}ms` } as CSSProperties}
            >
              ?
            </li>
          );
        })}
      </ol>
      <NextButton onClick={() => showNextScreen('cards')}>{t('gacha_cards_confirm_btn')}</NextButton>
    </section>
  );
};
