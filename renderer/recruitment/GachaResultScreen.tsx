import { useState } from 'react';
import { IdleCharacterPortrait } from '../characters/IdleCharacterPortrait.tsx';
import { charImgSrc, FALLBACK_CHARACTER_IMAGE } from '../looks/staffLook.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { CashPrizeResult } from './CashPrizeResult.tsx';
import { EmployeeIntroduction } from './EmployeeIntroduction.tsx';
import { GachaParticles } from './GachaParticles.tsx';
import { buildPresentationOrder, type DrawnEmployee, getPresentationGrade } from './gachaResultsAsShown.ts';
import { gradeCssVars, ROLE_TEXTS_AND_BACKGROUNDS } from './gradeAndRoleLooks.ts';
import './result.css';
import { takeFocus } from './NextButton.tsx';
import { showNextHighGradeResult, useRecruitment } from './recruitmentStore.ts';
import { RecruitmentSharePreview } from './share/RecruitmentSharePreview.tsx';
import { useResultAnimation } from './useResultAnimation.ts';

interface Props {
  readonly person: DrawnEmployee;
  readonly onClose: () => void;
}

const Person = ({ person, onClose }: Props) => {
  const phase = useResultAnimation(person);
  const [isSharing, setIsSharing] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const { employee } = person;
  const { grade } = employee;
  const portrait = (!hasFailed && charImgSrc(employee)) || FALLBACK_CHARACTER_IMAGE;
  const isReady = phase === 'done';
  return (
    <>
      <img className="workplace" src={ROLE_TEXTS_AND_BACKGROUNDS[employee.role].workplace} alt="" />
      {/* The portrait holds the focus until the buttons appear. Otherwise Enter could press the close button. */}
      <div ref={takeFocus} className="portrait" tabIndex={-1}>
        <IdleCharacterPortrait
          className="character"
          src={portrait}
          alt={getEmpName(employee) ?? ''}
          active={isReady && !isSharing && !hasFailed}
          onError={() => setHasFailed(true)}
        />
      </div>
      {isReady && <EmployeeIntroduction person={person} onShare={() => setIsSharing(true)} onClose={onClose} />}
      {phase === 'flash' && <div className={`flash ${grade.toLowerCase()}`} />}
      {phase === 'card' && <GachaParticles grade={grade} />}
      {isSharing && <RecruitmentSharePreview employee={employee} portrait={portrait} onClose={() => setIsSharing(false)} />}
    </>
  );
};

/** Shows one result of a draw: a person or money. */
export const GachaResultScreen = ({ onClose }: { readonly onClose: () => void }) => {
  const { screen, results, index } = useRecruitment();
  const result = buildPresentationOrder(results)[index];
  if (!result) return null;
  return (
    <section className="result" style={gradeCssVars(getPresentationGrade(result))}>
      {result.type === 'employee' ? (
        <Person person={result} onClose={onClose} />
      ) : (
        <CashPrizeResult result={result} onClose={onClose} />
      )}
      {screen === 'presentation' && index < results.length - 1 && (
        <button
          ref={result.type === 'cash' ? takeFocus : undefined}
          type="button"
          className="quiet skip"
          onClick={() => showNextHighGradeResult(index)}
        >
          {t('gacha_cinematic_skip_btn')}
        </button>
      )}
      {screen === 'result' && <CloseButton aria-label={t('gacha_close')} onClick={onClose} />}
    </section>
  );
};
