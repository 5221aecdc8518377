import { useEffect, useState } from 'react';
import { combineCleanups } from '../combineCleanups.ts';
import { onEventWithinPage } from '../state/eventsWithinPage.ts';
import { t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { Waiting } from '../widgets/Waiting.tsx';

/** Shows that the save is being uploaded. When the player quits, the window stays open until the last upload is done. */
export const CloudSaveStatus = () => {
  const [isUploading, setIsUploading] = useState(false);
  const [isQuitting, setIsQuitting] = useState(false);
  useEffect(
    () =>
      combineCleanups([
        onEventWithinPage('wl:cloud-sync-start', () => setIsUploading(true)),
        onEventWithinPage('wl:cloud-sync-end', () => setIsUploading(false)),
        window.cloudSaveAPI.onQuitUploadStart(() => setIsQuitting(true)),
      ]),
    [],
  );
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
