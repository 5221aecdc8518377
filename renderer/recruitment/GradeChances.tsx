import { GRADE_ORDER } from '../../rules/staff/promotion.ts';
import { t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import { GRADES, gradeCssVars } from './gradeAndRoleLooks.ts';

export const GradeChances = ({ onClose }: { readonly onClose: () => void }) => (
  <Dialog label={t('gacha_rate_info_btn')} className="rate-info" onDismiss={onClose}>
    <ul>
      {GRADE_ORDER.map((grade) => (
        <li key={grade} style={gradeCssVars(grade)}>
          <b>{t(GRADES[grade].text)}</b> {GRADES[grade].rate}
        </li>
      ))}
    </ul>
    <CloseButton aria-label={t('gacha_close')} onClick={onClose} />
  </Dialog>
);
