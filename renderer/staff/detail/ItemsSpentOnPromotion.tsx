import { useState } from 'react';
import { HIGHEST_PROMOTION_TIER, isEmployeePromotable } from '../../../rules/staff/promotion.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { t } from '../../texts/texts.ts';
import { ServerButton } from '../../widgets/ServerButton.tsx';
import { convertCardToManual } from '../serverRequestsAboutStaff.ts';

interface Props {
  readonly employee: StaffRecord;
  readonly onPromote: () => void;
}

/** Shows the employee's duplicate cards and the company's training manuals. A promotion costs either cards or manuals. */
export const CardsManualBox = ({ employee, onPromote }: Props) => {
  const { hired_id, server_instance_id, dup_cards, enhancement_tier } = employee;
  const manuals = usePlayerStore((player) => player.trainingManual);
  const isPending = useStaffStore(({ enhancementPendingIds }) => enhancementPendingIds.includes(hired_id));
  const [isRefused, setIsRefused] = useState(false);
  const convert = (all: boolean) => async () => {
    setIsRefused(false);
    const outcome = await convertCardToManual(hired_id, { all }).catch(() => 'refused' as const);
    setIsRefused(outcome === 'refused');
  };
  const button = (all: boolean) => (
    <ServerButton
      className="quiet"
      wish={all ? 'POST /v1/employees/convert-all-cards' : 'POST /v1/employees/convert-card'}
      whom={server_instance_id}
      disabled={dup_cards === 0 || isPending}
      onClick={convert(all)}
    >
      {t(all ? 'stf_convert_all_btn' : 'stf_convert_one_btn')}
    </ServerButton>
  );
  return (
    <section>
      <h3>{t('stf_section_cards')}</h3>
      <dl className="stock">
        <dt>🎴 {t('stf_card_owned')}</dt>
        <dd>{dup_cards}</dd>
        <dt>📘 {t('stf_manual_owned')}</dt>
        <dd>{manuals}</dd>
      </dl>
      {dup_cards > 0 && enhancement_tier < HIGHEST_PROMOTION_TIER && <p className="hint">{t('stf_convert_hint')}</p>}
      <div className="deeds">
        <button type="button" className={isEmployeePromotable(employee, manuals) ? 'primary' : 'quiet'} onClick={onPromote}>
          {t(enhancement_tier >= HIGHEST_PROMOTION_TIER ? 'enh_swap_skill' : 'stf_promote_btn')}
        </button>
        {button(true)}
        {button(false)}
      </div>
      {isRefused && (
        <p className="error" role="alert">
          {t('ans_not_now')}
        </p>
      )}
    </section>
  );
};
