/** Shows what lies over the screens: the dialog that the player has opened, and the notices. */
import type { ComponentType } from 'react';
import { WeeklySettlementNotices } from '../../company/weeklySettlement/WeeklySettlementNotices.tsx';
import { MaintenanceCompleteNotices } from '../../hangar/MaintenanceCompleteNotices.tsx';
import { EmailInbox } from '../../mail/EmailInbox.tsx';
import { refreshUnreadCount } from '../../mail/unreadMail.ts';
import { GameNotices } from '../../notices/GameNotices.tsx';
import { GachaModal } from '../../recruitment/GachaModal.tsx';
import { closeDialog, type GameDialog, useGameDialog } from '../../state/gameDialogs.ts';
import { returnToTitleScreen } from '../../state/useGameEntryStatus.ts';
import { ErrorBoundary, ErrorIsolatedParts } from '../../widgets/ErrorBoundary.tsx';
import { CloudSaveStatus } from '../CloudSaveStatus.tsx';
import { SettingsModal } from '../settings/SettingsModal.tsx';
import { CompanyGoneFromServerDialog, MissedContractDepartureMessage, NoRecruiter, QuitQuestion } from './smallDialogs.tsx';

const closeInbox = (): void => {
  closeDialog();
  void refreshUnreadCount();
};

const dialogs: Readonly<Record<GameDialog, ComponentType>> = {
  mail: () => <EmailInbox onClose={closeInbox} />,
  settings: () => <SettingsModal onClose={closeDialog} onMainMenu={returnToTitleScreen} />,
  recruitment: () => <GachaModal onClose={closeDialog} />,
  quit: QuitQuestion,
  'no-recruiter': NoRecruiter,
};

const notices = {
  'cloud-save': CloudSaveStatus,
  'maintenance-reports': MaintenanceCompleteNotices,
  'weekly-settlement': WeeklySettlementNotices,
  hub: GameNotices,
  'claim-timeout': MissedContractDepartureMessage,
  'given-up': CompanyGoneFromServerDialog,
};

export const Overlays = () => {
  const { open } = useGameDialog();
  const Opened = open && dialogs[open];
  return (
    <>
      {Opened && (
        <ErrorBoundary key={open} name={open} as="dialog" onLeave={closeDialog}>
          <Opened />
        </ErrorBoundary>
      )}
      <ErrorIsolatedParts of="notice" parts={notices} as="dialog" given={{}} />
    </>
  );
};
