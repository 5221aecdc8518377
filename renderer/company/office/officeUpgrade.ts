/** Moves the company into a larger office. */
import { create } from 'zustand';
import { OFFICE_LEVELS, type OfficeLevel } from '../../../rules/company/officeLevels.ts';
import { OFFICE_REPUTATION_REQUIREMENTS } from '../../../rules/company/officeUpgrade.ts';
import type { V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { bookCash } from '../../state/cashBook.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { economyEnabled, useAuthorityStore } from '../../state/serverAndSimulatorStatus.ts';
import { applyServerAnswer, settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { useTabs } from '../../state/tabsAndSubScreens.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { closeDialogAfterAnswer, openCompanyDialog, showOfficeUpgradeNotice } from '../shownCompanyDialog.ts';

interface OfficeUpgrade {
  readonly isBusy: boolean;
  /** Why the last attempt failed. */
  readonly error: string | null;
}

export const useOfficeUpgrade = create<OfficeUpgrade>(() => ({ isBusy: false, error: null }));

export const openOfficeUpgradeDialog = (): void => {
  useOfficeUpgrade.setState({ error: null });
  openCompanyDialog('office upgrade');
};

const officeReputationRequirement = (targetLevel: number) => OFFICE_REPUTATION_REQUIREMENTS[targetLevel] ?? null;

/** Returns the office with this level. If there is none, returns the office with the next lower level, or the lowest office. */
export const findOfficeByLevel = (level: number): OfficeLevel | undefined =>
  OFFICE_LEVELS.findLast((office) => office.level <= level) ?? OFFICE_LEVELS[0];

const levelText = (prefix: string, level: number): string => t(`${prefix}${level}` as TextKey);
export const officeName = ({ level }: OfficeLevel): string => levelText('cp_office_name_', level);
export const officeDescription = ({ level }: OfficeLevel): string => levelText('cp_office_desc_', level);

/** The highest office level from which the company can upgrade. Level 3 can be bought, but level 4 can't. */
const LAST_UPGRADE_FROM = 2;

export const findNextOfficeUpgrade = ({
  officeLevel,
  level,
  balance,
  reputation,
}: Pick<ReturnType<typeof usePlayerStore.getState>, 'officeLevel' | 'level' | 'balance' | 'reputation'>) => {
  const present = findOfficeByLevel(officeLevel);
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

export const canUpgrade = (upgrade: ReturnType<typeof findNextOfficeUpgrade>): boolean =>
  Boolean(upgrade?.hasLevel && upgrade.hasFunds && upgrade.hasReputation);

type Upgraded = ServerReplyData<'POST /v1/office/upgrade'>;

/**
 * Writes the price of the larger office into the ledger. If the company's screen is open, also shows the new office there, and
 * returns true.
 */
export const receiveUpgradeAnswer = async (data: Upgraded, answer: V1Success<Upgraded>): Promise<boolean> => {
  const { from_level: from, to_level: to, cost } = data.upgrade;
  applyServerAnswer(data);
  await bookCash(answer, { type: 'OFFICE_UPGRADE', amount: -cost, description: `${from} → ${to}` });
  closeDialogAfterAnswer('office upgrade');
  const isHere = useTabs.getState().shown === 'company';
  if (isHere) showOfficeUpgradeNotice(from, to);
  return isHere;
};

/** Buys the larger office. If the server refuses, the dialog stays open for another attempt. */
export const handleUpgradeOffice = async (): Promise<void> => {
  const upgrade = findNextOfficeUpgrade(usePlayerStore.getState());
  const isReady = economyEnabled(useAuthorityStore.getState().status);
  if (!isReady || !upgrade?.hasReputation || useOfficeUpgrade.getState().isBusy) return;
  useOfficeUpgrade.setState({ isBusy: true, error: null });
  const error = await settleAndExplainFailure(window.v1API.officeUpgrade(), receiveUpgradeAnswer, () => t('cp_office_up_err'));
  useOfficeUpgrade.setState({ isBusy: false, error });
};
