import type { UpdateState } from '../../../bridge/programUpdates.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import {
  canDismissUpdate,
  formatBytes,
  formatSpeed,
  isDownloadPhase,
  isForceUpdate,
  pickReleaseNotes,
  pickUpdateErrorText,
  pickUpdateStatusTextKey,
} from './updateScreenRulesAndTexts.ts';
import { useUpdateStore } from './useUpdateStore.ts';
import './update.css';

/** Starts a step of the update. Its outcome arrives as a new `state`. */
const run = (step: typeof window.updateAPI.check): void => void step().catch(() => undefined);

export const UpdateScreen = () => {
  const { state, setDismissed } = useUpdateStore();
  const { phase, currentVersion, latestVersion, error } = state;
  const isForced = isForceUpdate(state);
  const status = pickUpdateStatusTextKey(state);
  const notes = pickReleaseNotes(state);
  const canRetry = phase === 'error' || (isForced && phase !== 'available' && !isDownloadPhase(state));
  return (
    <div className="title-backdrop">
      <Dialog label={t('upd_title')} className="update">
        <img src="/images/bgimage/main/name.png" alt="Wingloom" width={1672} height={759} />
        <h1>{t('upd_title')}</h1>
        <p className="versions">
          v{currentVersion}
          {latestVersion && ` → v${latestVersion}`}
        </p>
        {status && (
          <p role="status" className={isForced && !isDownloadPhase(state) ? 'warning' : ''}>
            {t(status)}
          </p>
        )}
        {(phase === 'downloading' || phase === 'downloaded') && <Progress state={state} />}
        {notes && (
          <section className="release-notes">
            <h2>{t('upd_release_notes')}</h2>
            <pre>{notes}</pre>
          </section>
        )}
        {phase === 'error' && error && <p className="error">{pickUpdateErrorText(error.message)}</p>}
        <footer>
          {canDismissUpdate(state) && (
            <button type="button" className="quiet" onClick={() => setDismissed(true)}>
              {t('upd_btn_later')}
            </button>
          )}
          {phase === 'available' && (
            <button type="button" className="primary" onClick={() => run(window.updateAPI.download)}>
              {t('upd_btn_update')}
            </button>
          )}
          {canRetry && (
            <button
              type="button"
              className="primary"
              onClick={() => run(latestVersion ? window.updateAPI.download : window.updateAPI.check)}
            >
              {t('upd_btn_retry')}
            </button>
          )}
        </footer>
      </Dialog>
    </div>
  );
};

const Progress = ({ state: { progress } }: { readonly state: UpdateState }) => {
  const { percent = 0, transferred = 0, total = 0, bytesPerSecond = 0 } = progress ?? {};
  const sizes = total > 0 ? `${formatBytes(transferred)} / ${formatBytes(total)}` : '';
  return (
    <>
      <progress max={100} value={percent} />
      <p className="versions">{[`${percent}%`, sizes, formatSpeed(bytesPerSecond)].filter(Boolean).join('  ·  ')}</p>
    </>
  );
};
