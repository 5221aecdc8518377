import { useEffect } from 'react';
import type { EmployeeRole } from '../../rules/records/staff.ts';
import { fill, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { GachaCinematic } from './GachaCinematic.tsx';
import { GachaGradeCardsScreen } from './GachaGradeCardsScreen.tsx';
import { GachaMultiResultScreen } from './GachaMultiResultScreen.tsx';
import { GachaResultScreen } from './GachaResultScreen.tsx';
import { ROLE_TEXTS_AND_BACKGROUNDS } from './gradeAndRoleLooks.ts';
import './recruitment.css';
import { RoleSelectScreen } from './RoleSelectScreen.tsx';
import { prepareRecruitmentDialog, showNextHighGradeResult, showNextScreen, useRecruitment } from './recruitmentStore.ts';

interface Props {
  readonly onClose: () => void;
  /** The role that is selected when the dialog opens. */
  readonly role?: EmployeeRole;
}

/** Shows the recruitment dialog over the whole window. The player chooses a role, gets random employees, and sees each one. */
export const GachaModal = ({ onClose, role: firstRole }: Props) => {
  const { screen, role, index } = useRecruitment();
  useEffect(() => prepareRecruitmentDialog(firstRole), [firstRole]);

  /**
   * Called when the player goes back, for example with Escape. On the first and the last screen, this closes the dialog. On all
   * others, it skips ahead to the next screen or result.
   */
  const dismiss = () => {
    if (screen === 'select' || screen === 'result' || screen === 'grid') onClose();
    else if (screen === 'presentation') showNextHighGradeResult(index);
    else showNextScreen(screen);
  };
  return (
    <Dialog
      label={fill(t('gacha_recruit_title'), { role: t(ROLE_TEXTS_AND_BACKGROUNDS[role].text) })}
      className="recruitment"
      onDismiss={dismiss}
    >
      {screen === 'select' && <RoleSelectScreen onClose={onClose} />}
      {(screen === 'film' || screen === 'reveal') && <GachaCinematic isFilm={screen === 'film'} />}
      {screen === 'cards' && <GachaGradeCardsScreen />}
      {(screen === 'result' || screen === 'presentation') && <GachaResultScreen key={index} onClose={onClose} />}
      {screen === 'grid' && <GachaMultiResultScreen onClose={onClose} />}
    </Dialog>
  );
};
