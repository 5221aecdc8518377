/** Lists the companies of all players with their public details. */
import type { Database } from 'better-sqlite3';

export interface CompanySeenByOthers {
  readonly userId: number;
  readonly companyName: string | null;
  readonly playerName: string | null;
  readonly level: number;
  readonly hubIcao: string | null;
}

export const createCompanyList = (db: Database): (() => CompanySeenByOthers[]) => {
  const query = db.prepare<[], CompanySeenByOthers>(`
    SELECT user_id AS userId, accounts.record ->> 'companyName' AS companyName, accounts.record ->> 'nickname' AS playerName,
           economy.value ->> 'level' AS level, company.value ->> '$.hub.icao' AS hubIcao
    FROM accounts
    JOIN records economy ON economy.owner = user_id AND economy.part = 'economy'
    JOIN records company ON company.owner = user_id AND company.part = 'company'
    ORDER BY user_id`);
  return () => query.all();
};
