import { useState } from 'react';
import { charImgSrc, FALLBACK_CHARACTER_IMAGE } from '../looks/staffLook.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { describeCashPrize } from './CashPrizeResult.tsx';
import { type DrawnEmployee, findTopResult, getHighestPresentationGrade, resultKey } from './gachaResultsAsShown.ts';
import { gradeCssVars, ROLE_TEXTS_AND_BACKGROUNDS } from './gradeAndRoleLooks.ts';
import { NextButton } from './NextButton.tsx';
import './grid.css';
import { returnToRoleSelection, useRecruitment } from './recruitmentStore.ts';

const MultiCardImage = ({ src, alt }: { readonly src: string | null; readonly alt: string }) => {
  const [hasFailed, setHasFailed] = useState(false);
  return <img src={(!hasFailed && src) || FALLBACK_CHARACTER_IMAGE} alt={alt} onError={() => setHasFailed(true)} />;
};

const PersonCard = ({ employee, isDuplicate }: DrawnEmployee) => {
  const name = getEmpName(employee) ?? '';
  return (
    <>
      <div className="picture">
        <MultiCardImage src={charImgSrc(employee)} alt={name} />
        {!isDuplicate && <b>{t('gacha_multi_new_tag')}</b>}
      </div>
      <h3>
        <span>{name}</span> <em>{employee.grade}</em>
      </h3>
      {employee.role === 'PILOT' && employee.rating && (
        <small>
          {t('stf_label_rating')} {employee.rating}
        </small>
      )}
    </>
  );
};

const CashCard = ({ amount }: { readonly amount: number }) => (
  <>
    <div className="picture" aria-hidden>
      💰
    </div>
    <h3>{describeCashPrize(amount)}</h3>
  </>
);

/** Shows all results of a draw on one screen, in the order in which the server sent them. */
export const GachaMultiResultScreen = ({ onClose }: { readonly onClose: () => void }) => {
  const { results, role } = useRecruitment();
  const top = findTopResult(results);
  const { workplace } = ROLE_TEXTS_AND_BACKGROUNDS[top?.type === 'employee' ? top.employee.role : role];
  return (
    <section className="result grid" style={gradeCssVars(getHighestPresentationGrade(results))}>
      <img className="workplace" src={workplace} alt="" />
      <h2>{t('gacha_multi_result_title')}</h2>
      <ol>
        {results.map((result, index) => (
          <li
            key={resultKey(result, index)}
            style={{
              ...gradeCssVars(result.type === 'employee' ? result.employee.grade : 'C'),
              animationDelay: `${index * 60}ms`,
            }}
          >
            {result.type === 'employee' ? <PersonCard {...result} /> : <CashCard amount={result.cashAmount} />}
          </li>
        ))}
      </ol>
      <div className="actions">
        <NextButton onClick={returnToRoleSelection}>{t('gacha_again_btn')}</NextButton>
        <button type="button" className="quiet" onClick={returnToRoleSelection}>
          {t('gacha_close')}
        </button>
      </div>
      <CloseButton aria-label={t('gacha_close')} onClick={onClose} />
    </section>
  );
};
