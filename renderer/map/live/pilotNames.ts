/** Other players' pilots have the names of their players' languages. */
import type { MasterEmployee } from '../../../rules/records/staff.ts';
import { getEmpName } from '../../texts/recordTexts.ts';

let pilots: Promise<readonly MasterEmployee[]> | undefined;

const readPilots = async (): Promise<readonly MasterEmployee[]> => {
  try {
    return await window.employeesAPI.getAll('PILOT');
  } catch (error) {
    // Asked again for the next one.
    pilots = undefined;
    console.warn('[live map] no pilots:', error);
    return [];
  }
};

/** In the player's own language. Null when nobody or more than one has that name. */
export const findPilotName = async (published: string): Promise<string | null> => {
  pilots ??= readPilots();
  const [pilot, ...others] = (await pilots).filter(({ name, name_kr, name_jp }) => [name, name_kr, name_jp].includes(published));
  return pilot && others.length === 0 ? (getEmpName(pilot) ?? null) : null;
};
