import { useState } from 'react';
import { getLang } from '../../texts/language.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { explainFailure } from '../explainFailure.ts';
import type { Identity } from './useSignInStatus.ts';

interface Props {
  readonly onCancel: () => void;
  readonly onDone: (identity: Identity | null) => void;
  readonly allowSkip?: boolean;
  readonly allowCancel?: boolean;
}

const Mark = () => <b aria-hidden="true">G</b>;

const Title = ({ text }: { readonly text: TextKey }) => (
  <h2>
    <Mark /> {t(text)}
  </h2>
);

export const GoogleLoginModal = ({ onCancel, onDone, allowSkip = true, allowCancel = true }: Props) => {
  const [isSigningIn, setIsSigningIn] = useState(false);
  const [problem, setProblem] = useState<TextKey | null>(null);
  const [identity, setIdentity] = useState<Identity | null>(null);

  const fail = (error: unknown) => setProblem(explainFailure(error, 'login_error'));
  const signIn = async () => {
    setIsSigningIn(true);
    setProblem(null);
    try {
      const result = await window.authAPI.startGoogleLogin(getLang());
      if (result.success && result.google_sub && result.email) setIdentity(result);
      else fail(result.success ? null : result.error);
    } catch (error) {
      console.error('[GoogleLoginModal] login failed', error);
      fail(error);
    }
    setIsSigningIn(false);
  };
  const cancel = () => {
    // After this call, the sign-in is refused, even if the player still completes it in the browser.
    if (isSigningIn) window.authAPI.cancelLogin().catch(() => undefined);
    onCancel();
  };

  if (identity) {
    return (
      <Dialog key="done" label={t('login_success_title')}>
        <Title text="login_success_title" />
        <p>{fill(t('login_success_desc'), { email: identity.email })}</p>
        <footer>
          <button
            type="button"
            className="primary"
            onClick={() => onDone({ google_sub: identity.google_sub, email: identity.email })}
          >
            {t('ss_ok')}
          </button>
        </footer>
      </Dialog>
    );
  }
  return (
    <Dialog key="sign-in" label={t('login_title')} onDismiss={allowCancel ? cancel : undefined}>
      <Title text="login_title" />
      <button type="button" className="primary google" disabled={isSigningIn} onClick={signIn}>
        <Mark />
        {t(isSigningIn ? 'login_signing_in' : 'login_google_btn')}
      </button>
      {problem && (
        <p className="error" role="alert">
          {t(problem)}
        </p>
      )}
      <p>{t(allowSkip ? 'login_desc' : 'login_required_desc')}</p>
      {allowCancel && (
        <footer>
          <button type="button" className="quiet" onClick={cancel}>
            {t('ss_cancel')}
          </button>
        </footer>
      )}
    </Dialog>
  );
};
