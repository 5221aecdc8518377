import { useEffect, useState } from 'react';
import { getReputationGrade, REPUTATION_COLORS } from '../../rules/company/reputation.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { fill, t } from '../texts/texts.ts';
import { getUtcNow } from '../time/utcTime.ts';
import { CompanyDisplay } from './CompanyDisplay.tsx';
import { companyAgeWeeks } from './companyAge.ts';
import { openCompanyDialog } from './companyDialog.ts';

const useCompanyAge = (): number => {
  const [age, setAge] = useState(1);
  useEffect(() => {
    let isOver = false;
    window.saveAPI.getSummary().then(
      (summary) => {
        if (!isOver && summary && !summary.isEmpty) setAge(companyAgeWeeks(summary.created_at, getUtcNow()));
      },
      (error) => console.warn('[company] its age is unknown:', error),
    );
    return () => {
      isOver = true;
    };
  }, []);
  return age;
};

/** Whose company it is, and what others think of it. */
export const CompanyHead = () => {
  const { companyName, companyTag, reputation } = usePlayerStore();
  const grade = getReputationGrade(reputation);
  const age = useCompanyAge();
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
