import { getReputationGrade, REPUTATION_COLORS } from '../../rules/company/reputation.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { useAsyncResult } from '../widgets/useAsyncResult.ts';
import { CompanyDisplay } from './CompanyNameAndOwner.tsx';
import { companyAgeWeeks } from './companyAge.ts';
import { openCompanyDialog } from './shownCompanyDialog.ts';

const readCompanyAge = async (): Promise<number> => {
  const summary = await window.saveAPI.getSummary();
  return summary && !summary.isEmpty ? companyAgeWeeks(summary.created_at, getUtcNow()) : 1;
};

/** Shows the company's name, reputation and age. */
export const CompanyHeader = () => {
  const { companyName, companyTag, reputation } = usePlayerStore();
  const grade = getReputationGrade(reputation);
  const age = useAsyncResult(readCompanyAge, [], 1, '[company] its age is unknown:');
  return (
    <header>
      <h1>
        <CompanyDisplay companyName={companyName} companyTag={companyTag} />
      </h1>
      <button type="button" className="edit" onClick={() => openCompanyDialog('rename')}>
        {t('cp_edit')}
      </button>
      <p className="reputation">
        {t('cp_reputation_lbl')} <b style={{ background: REPUTATION_COLORS[grade] }}>{grade}</b> {reputation.toFixed(1)}
      </p>
      <p>{fill(t('cp_company_age'), { weeks: age })}</p>
    </header>
  );
};
