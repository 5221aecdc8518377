/** What employees say of themselves. */
import type { HiredEmployee } from '../../../rules/records/staff.ts';
import { getLang } from '../../texts/language.ts';
import { getEmpIntro } from '../../texts/recordTexts.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { useAnswer } from '../../widgets/useAnswer.ts';
import { introductions } from './introductions.ts';

/** Of the dispatchers only these have something to say. */
const profiles: Readonly<Record<string, TextKey>> = {
  DSP009: 'staffProfiles.dispatchers.hitomi.description',
  DSP010: 'staffProfiles.dispatchers.haze.description',
  DSP011: 'staffProfiles.dispatchers.sieun.description',
  DSP012: 'staffProfiles.dispatchers.roux.description',
  DSP013: 'staffProfiles.dispatchers.sable.description',
  DSP014: 'staffProfiles.dispatchers.nell.description',
  DSP015: 'staffProfiles.dispatchers.coda.description',
  DSP016: 'staffProfiles.dispatchers.willa.description',
  DSP017: 'staffProfiles.dispatchers.tove.description',
  DSP018: 'staffProfiles.dispatchers.remi.description',
};

/** Null for who has nothing to say, and while it is looked up. */
export const useIntroduction = ({ employee_id, role }: Pick<HiredEmployee, 'employee_id' | 'role'>): string | null => {
  const language = getLang();
  // Only the catalogue has it in Korean.
  const isInCatalogue = role !== 'DISPATCHER' && language === 'ko';
  const known = useAnswer(
    async () => (isInCatalogue ? window.employeesAPI.getById(employee_id) : null),
    [employee_id, isInCatalogue],
    null,
    '[staff] no introduction:',
  );
  if (role === 'DISPATCHER') {
    const profile = profiles[employee_id];
    return profile ? t(profile) : null;
  }
  return (language === 'ko' ? known && getEmpIntro(known) : introductions[employee_id]?.[language]) || null;
};
