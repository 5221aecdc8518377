/** The company moves into a larger office. */
import { create } from 'zustand';
import { OFFICE_LEVELS, type OfficeLevel } from '../../../rules/fleet/officeLevels.ts';
import { OFFICE_REPUTATION_REQUIREMENTS } from '../../../rules/fleet/officeUpgrade.ts';
import { refreshMovementProjection } from '../../state/movementProjection.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/statusStores.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { bookCash } from '../cashBook.ts';
import { useCompany } from '../company.ts';

export const useOfficeUpgrade = create<{ readonly isBusy: boolean }>(() => ({ isBusy: false }));

const officeReputationRequirement = (targetLevel: number) => OFFICE_REPUTATION_REQUIREMENTS[targetLevel] ?? null;

/** The nearest one, should the save name a level that no office has. */
export const findOffice = (level: number): OfficeLevel | undefined =>
  OFFICE_LEVELS.findLast((office) => office.level <= level) ?? OFFICE_LEVELS[0];

const levelText = (prefix: string, level: number): string => t(`${prefix}${level}` as TextKey);
export const officeName = ({ level }: OfficeLevel): string => levelText('cp_office_name_', level);
export const officeDescription = ({ level }: OfficeLevel): string => levelText('cp_office_desc_', level);

/** The fourth level can't be bought. */
const LAST_UPGRADE_FROM = 2;

export const findOfficeUpgrade = ({
  officeLevel,
  level,
  balance,
  reputation,
}: Pick<ReturnType<typeof usePlayerStore.getState>, 'officeLevel' | 'level' | 'balance' | 'reputation'>) => {
  const present = findOffice(officeLevel);
  const next = officeLevel <= LAST_UPGRADE_FROM ? OFFICE_LEVELS.find((office) => office.level === officeLevel + 1) : undefined;
  if (!present || !next) return null;
  const required = officeReputationRequirement(next.level);
  return {
    present,
    next,
    cost: present.upgradeCost,
    required,
    hasLevel: level >= next.requiredLevel,
    hasFunds: balance >= present.upgradeCost,
    hasReputation: !required || reputation >= required.score,
  };
};

export const canUpgrade = (upgrade: ReturnType<typeof findOfficeUpgrade>): boolean =>
  Boolean(upgrade?.hasLevel && upgrade.hasFunds && upgrade.hasReputation);

/** A refusal changes nothing: the question stays open for another try. */
export const handleUpgradeOffice = async (): Promise<void> => {
  const upgrade = findOfficeUpgrade(usePlayerStore.getState());
  const isReady = economyEnabled(useAuthorityStore.getState().status);
  if (!isReady || !upgrade?.hasReputation || useOfficeUpgrade.getState().isBusy) return;
  useOfficeUpgrade.setState({ isBusy: true });
  const answer = await window.v1API.officeUpgrade().finally(() => useOfficeUpgrade.setState({ isBusy: false }));
  if (!answer.ok) return;
  const { economy, company, upgrade: paid } = answer.data;
  const [from, to] = [upgrade.present.level, company.office_level];
  usePlayerStore.getState().applyServerEconomy(economy);
  refreshMovementProjection();
  bookCash(answer, { type: 'OFFICE_UPGRADE', amount: -paid.cost, description: `${from} → ${to}` });
  useCompany.setState({ dialog: null, upgraded: { from, to } });
};
