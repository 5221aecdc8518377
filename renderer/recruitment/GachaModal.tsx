import { useEffect } from 'react';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { fill, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { GachaCinematic } from './GachaCinematic.tsx';
import { GachaGradeCardsScreen } from './GachaGradeCardsScreen.tsx';
import { GachaMultiResultScreen } from './GachaMultiResultScreen.tsx';
import { GachaResultScreen } from './GachaResultScreen.tsx';
import { ROLES } from './grades.ts';
import './recruitment.css';
import { goOn, openRecruitment, skipPeople, useRecruitment } from './recruitment.ts';
import { SelectScreen } from './SelectScreen.tsx';

interface Props {
  readonly onClose: () => void;
  /** The first one shown. */
  readonly role?: EmployeeRole;
}

/** Covers the whole game: new people are drawn, and introduce themselves one after another. */
export const GachaModal = ({ onClose, role: firstRole }: Props) => {
  const { screen, role, index } = useRecruitment();
  useEffect(() => openRecruitment(firstRole), [firstRole]);

  /** Escape leads on through the show, and elsewhere out of the dialog. */
  const dismiss = () => {
    if (screen === 'select' || screen === 'result' || screen === 'grid') onClose();
    else if (screen === 'presentation') skipPeople(index);
    else goOn(screen);
  };
  return (
    <Dialog label={fill(t('gacha_recruit_title'), { role: t(ROLES[role].text) })} className="recruitment" onDismiss={dismiss}>
      {screen === 'select' && <SelectScreen onClose={onClose} />}
      {(screen === 'film' || screen === 'reveal') && <GachaCinematic isFilm={screen === 'film'} />}
      {screen === 'cards' && <GachaGradeCardsScreen />}
      {(screen === 'result' || screen === 'presentation') && <GachaResultScreen key={index} onClose={onClose} />}
      {screen === 'grid' && <GachaMultiResultScreen onClose={onClose} />}
    </Dialog>
  );
};
