import { useState } from 'react';
import { QuitWarning } from '../../flight/QuitWarning.tsx';
import { fill, t } from '../../texts/texts.ts';
import { GoogleLoginModal } from '../signIn/GoogleLoginModal.tsx';
import { enterWithAccount, signOut, useSignInStatus } from '../signIn/useSignInStatus.ts';
import { Section } from './Section.tsx';
import { usePlayerProfileUpload } from './usePlayerProfileUpload.ts';

export const AccountSettings = () => {
  const identity = useSignInStatus((status) => status.identity);
  const [open, setOpen] = useState<'sign-in' | 'sign-out' | null>(null);
  const [isBusy, setIsBusy] = useState(false);
  const profile = usePlayerProfileUpload(identity);
  const leave = async () => {
    setIsBusy(true);
    await signOut();
    setIsBusy(false);
    setOpen(null);
  };
  return (
    <Section title="login_title">
      {identity && <p>{fill(t('login_success_desc'), { email: identity.email })}</p>}
      {identity && !profile.isSynced && (
        <>
          <p className="warning">{t('login_sync_incomplete')}</p>
          {profile.error && (
            <p className="error" role="alert">
              {t(profile.error)}
            </p>
          )}
          <div className="choices">
            <button type="button" disabled={profile.isBusy} onClick={profile.retry}>
              {t('login_retry_btn')}
            </button>
          </div>
        </>
      )}
      {identity && open === 'sign-out' && (
        <>
          <p>{t('login_logout_confirm')}</p>
          <QuitWarning />
        </>
      )}
      <div className="choices">
        {!identity && (
          <button type="button" onClick={() => setOpen('sign-in')}>
            {t('login_google_btn')}
          </button>
        )}
        {identity && open !== 'sign-out' && (
          <button type="button" onClick={() => setOpen('sign-out')}>
            {t('login_logout_btn')}
          </button>
        )}
        {identity && open === 'sign-out' && (
          <>
            <button type="button" disabled={isBusy} onClick={() => setOpen(null)}>
              {t('ss_cancel')}
            </button>
            <button type="button" disabled={isBusy} onClick={() => void leave()}>
              {t('ss_ok')}
            </button>
          </>
        )}
      </div>
      {open === 'sign-in' && (
        <GoogleLoginModal
          onCancel={() => setOpen(null)}
          onDone={(account) => {
            setOpen(null);
            if (account) void enterWithAccount(account);
          }}
        />
      )}
    </Section>
  );
};
