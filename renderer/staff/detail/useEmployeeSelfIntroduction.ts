/** Finds what an employee says about themselves, in the player's language. */
import type { HiredEmployee } from '../../../rules/records/staff.ts';
import { getLang } from '../../texts/language.ts';
import { getEmpIntro } from '../../texts/staffAndItemNames.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { useAsyncResult } from '../../widgets/useAsyncResult.ts';
import { introductions } from './introductions.ts';

/** The introductions of dispatchers, by the dispatcher's id. A dispatcher who is missing here has no introduction. */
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

/** Returns null for an employee without an introduction, and while the text is loading. */
export const useEmployeeSelfIntroduction = ({
  employee_id,
  role,
}: Pick<HiredEmployee, 'employee_id' | 'role'>): string | null => {
  const language = getLang();
  // The Korean introductions are only in the catalogue.
  const isInCatalogue = role !== 'DISPATCHER' && language === 'ko';
  const known = useAsyncResult(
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
