/** Translates the names of other players' pilots, which come in the language of those players. */
import type { MasterEmployee } from '../../../rules/records/staff.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';

let pilots: Promise<readonly MasterEmployee[]> | undefined;

const readPilots = async (): Promise<readonly MasterEmployee[]> => {
  try {
    return await window.employeesAPI.getAll('PILOT');
  } catch (error) {
    // Makes the next call of `translatePilotName` read the pilots again.
    pilots = undefined;
    console.warn('[live map] no pilots:', error);
    return [];
  }
};

/**
 * Returns the name of another player's pilot in this player's language. Returns null when no pilot has the name `published`, or
 * several have it.
 */
export const translatePilotName = async (published: string): Promise<string | null> => {
  pilots ??= readPilots();
  const [pilot, ...others] = (await pilots).filter(({ name, name_kr, name_jp }) => [name, name_kr, name_jp].includes(published));
  return pilot && others.length === 0 ? (getEmpName(pilot) ?? null) : null;
};
