import { useState } from 'react';
import { dollars } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { MessageDialog } from '../../widgets/MessageDialog.tsx';
import { Waiting } from '../../widgets/Waiting.tsx';
import { LegalConsentModal } from '../legal/LegalConsentModal.tsx';
import { SettingsModal } from '../settings/SettingsModal.tsx';
import { askToDeleteCompany, confirmOverwriteAndReset, handleContinueRecovery, startNewGame } from './enterGame.ts';
import { handleNameConfirm } from './registerPlayerAndCompanyNames.ts';
import { formatSaveDate, formatSaveDateTime } from './saveDates.ts';
import {
  defaultCompanyName,
  type SavedGame,
  setTitleScreenState,
  type TitleDialog,
  useTitleScreenStore,
} from './useTitleScreenStore.ts';

export const TitleDialogs = ({ onClose }: { readonly onClose: () => void }) => {
  const { dialog } = useTitleScreenStore();
  switch (dialog?.kind) {
    case 'settings':
      return <SettingsModal onClose={onClose} />;
    case 'consent':
      return <LegalConsentModal onAgree={() => void startNewGame()} onCancel={onClose} />;
    case 'no-save':
      return <MessageDialog text={t('ss_flynow_no_save')} button={t('ss_ok')} onClose={onClose} />;
    case 'error':
      return <FailureNotice onClose={onClose} />;
    case 'checking':
      return (
        <Dialog key="checking" label={t('ss_recovery_checking')}>
          <Waiting text={t('ss_recovery_checking')} />
        </Dialog>
      );
    case 'overwrite':
      return <Overwrite game={dialog.game} onClose={onClose} />;
    case 'server-game':
      return <ServerGame game={dialog} onClose={onClose} />;
    case 'typed-confirmation':
      return <TypedConfirmation {...dialog} />;
    case 'names':
      return <NameReview {...dialog} onClose={onClose} />;
    default:
      return null;
  }
};

const FailureNotice = ({ onClose }: { readonly onClose: () => void }) => {
  const error = useTitleScreenStore((title) => title.error);
  return <MessageDialog text={t(error ?? 'ss_recovery_failed')} button={t('ss_ok')} onClose={onClose} />;
};

/** Shows why the last attempt in the open dialog has failed. */
const Failure = () => {
  const error = useTitleScreenStore((title) => title.error);
  return (
    error && (
      <p className="error" role="alert">
        {t(error)}
      </p>
    )
  );
};

const Overwrite = ({ game, onClose }: { readonly game: SavedGame; readonly onClose: () => void }) => (
  <Dialog key="overwrite" label={t('ss_slot_overwrite_msg')} onDismiss={onClose}>
    <dl>
      <dt>{t('ss_slot_airline')}</dt>
      <dd>{game.company_name || defaultCompanyName}</dd>
      <dt>Captain</dt>
      <dd>
        {game.player_name || '—'} · Lv.{game.level ?? 1}
      </dd>
      <dt>{t('ss_slot_assets')}</dt>
      <dd>{dollars(game.balance ?? 0)}</dd>
      {game.created_at && (
        <>
          <dt>{t('ss_slot_created')}</dt>
          <dd>{formatSaveDate(game.created_at)}</dd>
        </>
      )}
    </dl>
    <p>{t('ss_slot_overwrite_msg')}</p>
    <footer>
      <button type="button" className="quiet" onClick={onClose}>
        {t('ss_cancel')}
      </button>
      <button type="button" className="primary" onClick={askToDeleteCompany}>
        {t('ss_ok')}
      </button>
    </footer>
  </Dialog>
);

interface ServerGameProps {
  readonly game: Extract<TitleDialog, { kind: 'server-game' }>;
  readonly onClose: () => void;
}

const ServerGame = ({ game, onClose }: ServerGameProps) => {
  const isBusy = useTitleScreenStore((title) => title.isBusy);
  return (
    <Dialog key="server-game" label={t('ss_recovery_found_msg')} onDismiss={isBusy ? undefined : onClose}>
      <dl>
        <dt>{t('ss_slot_airline')}</dt>
        <dd>{game.companyName || defaultCompanyName}</dd>
        <dt>{t('ss_recovery_backup_label')}</dt>
        <dd>{game.updatedAt ? formatSaveDateTime(game.updatedAt) : t('ss_slot_created_unknown')}</dd>
      </dl>
      <p>{t('ss_recovery_found_msg')}</p>
      <Failure />
      <footer>
        <button type="button" className="quiet" disabled={isBusy} onClick={onClose}>
          {t('ss_cancel')}
        </button>
        <button type="button" className="quiet" disabled={isBusy} onClick={askToDeleteCompany}>
          {t('ss_recovery_delete')}
        </button>
        <button type="button" className="primary" disabled={isBusy} onClick={() => void handleContinueRecovery()}>
          {t(isBusy ? 'ss_recovery_restoring' : 'ss_recovery_continue')}
        </button>
      </footer>
    </Dialog>
  );
};

const TypedConfirmation = ({ companyName, before }: Extract<TitleDialog, { kind: 'typed-confirmation' }>) => {
  const isBusy = useTitleScreenStore((title) => title.isBusy);
  const [typed, setTyped] = useState('');
  const cancel = () => setTitleScreenState({ dialog: before.kind === 'server-game' ? before : null, error: null });
  return (
    <Dialog key="typed" label={t('ss_type_confirm_label')} onDismiss={isBusy ? undefined : cancel}>
      <p>{t('ss_type_confirm_label')}</p>
      <p className="target-name">{companyName}</p>
      <input
        value={typed}
        disabled={isBusy}
        aria-label={t('ss_name_airline')}
        spellCheck={false}
        onChange={({ target }) => setTyped(target.value)}
      />
      <Failure />
      <footer>
        <button type="button" className="quiet" disabled={isBusy} onClick={cancel}>
          {t('ss_cancel')}
        </button>
        <button
          type="button"
          className="primary"
          disabled={isBusy || typed !== companyName}
          onClick={() => void confirmOverwriteAndReset()}
        >
          {t(isBusy ? 'ss_resetting_game' : 'ss_ok')}
        </button>
      </footer>
    </Dialog>
  );
};

interface NameReviewProps {
  readonly company: string;
  readonly player: string;
  readonly onClose: () => void;
}

const NameReview = ({ company, player, onClose }: NameReviewProps) => {
  const isBusy = useTitleScreenStore((title) => title.isBusy);
  return (
    <Dialog key="names" label={t('ss_name_confirm_title')} onDismiss={isBusy ? undefined : onClose}>
      <h2 className="lines">{t('ss_name_confirm_title')}</h2>
      <dl>
        <dt>{t('ss_name_confirm_airline')}</dt>
        <dd>{company}</dd>
        <dt>{t('ss_name_confirm_captain')}</dt>
        <dd>{player}</dd>
      </dl>
      <Failure />
      <footer>
        {/* The first button gets the focus. It only leads back to the name fields, so a hurried Enter does no harm. */}
        <button type="button" className="quiet" disabled={isBusy} onClick={onClose}>
          {t('ss_name_reenter')}
        </button>
        <button type="button" className="primary" disabled={isBusy} onClick={() => void handleNameConfirm()}>
          {t(isBusy ? 'ss_confirming' : 'ss_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
