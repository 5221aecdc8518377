import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { sanitiseName } from '../../rules/sanitiseName.ts';
import { fill, t } from '../texts/texts.ts';

type Claimant = Pick<CompetitiveContract, 'claimant_company_name' | 'claimant_nickname'>;

/** Returns a text that says who has claimed the contract. */
export const claimantText = ({ claimant_company_name: company, claimant_nickname: name }: Claimant): string =>
  fill(t('cmp_claimed_by'), { company: sanitiseName(company) || '—', name: sanitiseName(name) || '—' });
