import { useEffect, useState } from 'react';
import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { Waiting } from '../widgets/Waiting.tsx';

/** Tells of an upload of the save, above all of the last one: the window stays open until it is done. */
export const CloudSaveStatus = () => {
  const [isUploading, setIsUploading] = useState(false);
  const [isQuitting, setIsQuitting] = useState(false);
  useEffect(() => {
    const listeners = new AbortController();
    const { signal } = listeners;
    window.addEventListener('wl:cloud-sync-start', () => setIsUploading(true), { signal });
    window.addEventListener('wl:cloud-sync-end', () => setIsUploading(false), { signal });
    const unsubscribe = window.cloudSaveAPI.onQuitUploadStart(() => setIsQuitting(true));
    return () => {
      listeners.abort();
      unsubscribe();
    };
  }, []);
  if (isQuitting) {
    return (
      <Dialog label={t('cs_quit_uploading')}>
        <Waiting text={t('cs_quit_uploading')} />
      </Dialog>
    );
  }
  return isUploading ? (
    <p className="cloud-badge" role="status">
      {t('cs_syncing')}
    </p>
  ) : null;
};
