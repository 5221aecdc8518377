import { useEffect, useState } from 'react';
import { BASIC_CHARACTER, charImgSrc } from '../employees/staffLook.ts';
import { CloseButton } from '../shell/CloseButton.tsx';
import { IdleCharacterPortrait } from '../texts/characters/IdleCharacterPortrait.tsx';
import { getEmpName } from '../texts/recordTexts.ts';
import { t } from '../texts/texts.ts';
import { CashResult } from './CashResult.tsx';
import { buildPresentationOrder, type DrawnEmployee, getPresentationGrade } from './draws.ts';
import { GachaParticles } from './GachaParticles.tsx';
import { GRADES, gradeCssVars, isHighGrade, playRecruitSound, ROLES } from './grades.ts';
import { Introduction } from './Introduction.tsx';
import './result.css';
import { takeFocus } from './Onward.tsx';
import { skipPeople, useRecruitment } from './recruitment.ts';
import { RecruitmentSharePreview } from './share/RecruitmentSharePreview.tsx';

type Phase = 'flash' | 'card' | 'done';

/** A single person enters with a flash. One of several is there at once: his grade is known by then. */
const useEntrance = ({ employee }: DrawnEmployee, isSingle: boolean): Phase => {
  const [phase, setPhase] = useState<Phase>(isSingle ? 'flash' : 'done');
  const { grade } = employee;
  useEffect(() => {
    playRecruitSound(isHighGrade(grade));
    if (!isSingle) return;
    const { flashMs, cardMs } = GRADES[grade];
    const timers = [setTimeout(setPhase, Math.max(50, flashMs), 'card'), setTimeout(setPhase, flashMs + cardMs, 'done')];
    return () => timers.forEach(clearTimeout);
  }, [grade, isSingle]);
  return phase;
};

interface Props {
  readonly person: DrawnEmployee;
  readonly onClose: () => void;
}

const Person = ({ person, onClose }: Props) => {
  const isSingle = useRecruitment(({ screen }) => screen === 'result');
  const phase = useEntrance(person, isSingle);
  const [isSharing, setIsSharing] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const { employee } = person;
  const { grade } = employee;
  const portrait = (!hasFailed && charImgSrc(employee)) || BASIC_CHARACTER;
  const isReady = phase === 'done';
  return (
    <>
      <img className="workplace" src={ROLES[employee.role].workplace} alt="" draggable={false} />
      {/* Until there is a button that leads on, Enter should press none. */}
      <div ref={takeFocus} className="portrait" tabIndex={-1}>
        <IdleCharacterPortrait
          className="character"
          src={portrait}
          alt={getEmpName(employee) ?? ''}
          active={isReady && !isSharing && !hasFailed}
          onError={() => setHasFailed(true)}
        />
      </div>
      {isReady && <Introduction person={person} onShare={() => setIsSharing(true)} onClose={onClose} />}
      {phase === 'flash' && grade !== 'C' && <div className="flash" />}
      {phase === 'card' && <GachaParticles grade={grade} />}
      {isSharing && <RecruitmentSharePreview employee={employee} portrait={portrait} onClose={() => setIsSharing(false)} />}
    </>
  );
};

/** One person, or money. */
export const GachaResultScreen = ({ onClose }: { readonly onClose: () => void }) => {
  const { screen, results, index } = useRecruitment();
  const result = buildPresentationOrder(results)[index];
  if (!result) return null;
  return (
    <section className="result" style={gradeCssVars(getPresentationGrade(result))}>
      {result.type === 'employee' ? (
        <Person person={result} onClose={onClose} />
      ) : (
        <CashResult amount={result.cashAmount} onClose={onClose} />
      )}
      {screen === 'presentation' && index < results.length - 1 && (
        <button
          ref={result.type === 'cash' ? takeFocus : undefined}
          type="button"
          className="quiet skip"
          onClick={() => skipPeople(index)}
        >
          {t('gacha_cinematic_skip_btn')}
        </button>
      )}
      {screen === 'result' && <CloseButton aria-label={t('gacha_close')} onClick={onClose} />}
    </section>
  );
};
