import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { Waiting } from '../../widgets/Waiting.tsx';
import { GoogleLoginModal } from './GoogleLoginModal.tsx';
import { type Identity, type SignInState, useSignInStatus } from './useSignInStatus.ts';

interface Props {
  readonly state: SignInState;
  readonly onLoginDone: (identity: Identity) => void;
  readonly onRetry: () => void;
  /** Called to return to the title screen. Absent when the player can't go on without signing in. */
  readonly onCancel?: () => void;
}

export const AuthGateScreen = ({ state, onLoginDone, onRetry, onCancel }: Props) => {
  const problem = useSignInStatus((status) => status.problem);
  const cancel = onCancel && (
    <button type="button" className="quiet" onClick={onCancel}>
      {t('auth_gate_cancel')}
    </button>
  );
  return (
    <div className="title-backdrop">
      {state === 'need-login' && (
        <GoogleLoginModal
          allowSkip={false}
          allowCancel={onCancel !== undefined}
          onCancel={() => onCancel?.()}
          onDone={(identity) => identity && onLoginDone(identity)}
        />
      )}
      {state === 'checking' && (
        <Dialog label={t('auth_gate_checking')} onDismiss={onCancel}>
          <Waiting text={t('auth_gate_checking')} />
          {cancel && <footer>{cancel}</footer>}
        </Dialog>
      )}
      {state === 'network-error' && (
        <Dialog label={t(problem)} onDismiss={onCancel}>
          <p className="error" role="alert">
            {t(problem)}
          </p>
          <footer>
            {cancel}
            <button type="button" className="primary" onClick={onRetry}>
              {t('auth_gate_retry')}
            </button>
          </footer>
        </Dialog>
      )}
    </div>
  );
};
