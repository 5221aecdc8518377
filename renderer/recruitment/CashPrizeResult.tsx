import { formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import type { CashPrize } from './gachaResultsAsShown.ts';
import { ROLE_TEXTS_AND_BACKGROUNDS } from './gradeAndRoleLooks.ts';
import { NextButton, takeFocus } from './NextButton.tsx';
import { returnToRoleSelection, useRecruitment } from './recruitmentStore.ts';
import { useResultAnimation } from './useResultAnimation.ts';

export const describeCashPrize = (amount: number): string => fill(t('gacha_cash_earned'), { n: formatNumber(amount) });

interface Props {
  readonly result: CashPrize;
  readonly onClose: () => void;
}

export const CashPrizeResult = ({ result, onClose }: Props) => {
  const isReady = useResultAnimation(result) === 'done';
  const role = useRecruitment((recruitment) => recruitment.role);
  return (
    <>
      <img className="workplace" src={ROLE_TEXTS_AND_BACKGROUNDS[role].workplace} alt="" />
      {/* This empty element holds the focus until the buttons appear. Otherwise Enter could press the close button. */}
      {!isReady && <div ref={takeFocus} tabIndex={-1} />}
      {isReady && (
        <div className="panel cash">
          <span aria-hidden>💰</span>
          <h2>{describeCashPrize(result.cashAmount)}</h2>
          <div className="actions">
            <NextButton onClick={returnToRoleSelection}>{t('gacha_again_btn')}</NextButton>
            <button type="button" className="quiet" onClick={onClose}>
              {t('gacha_close')}
            </button>
          </div>
        </div>
      )}
    </>
  );
};
