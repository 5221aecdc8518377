/** An example of a migration step. Only tests run it, so no player's save ever gets its `toVersion`. */
import { CURRENT_SAVE_SCHEMA_VERSION } from '../saveSchemaVersion.ts';
import type { MigrationStep } from './migrationStep.ts';

export const testMigrationStep: MigrationStep = {
  fromVersion: CURRENT_SAVE_SCHEMA_VERSION,
  toVersion: CURRENT_SAVE_SCHEMA_VERSION + 1,
  name: 'company names without blanks at their ends',
  migrate: (db) => {
    db.exec('UPDATE user_status SET company_name = trim(company_name)');
  },
  validate: (db) => !db.prepare("SELECT 1 FROM user_status WHERE company_name LIKE ' %' OR company_name LIKE '% '").get(),
};
