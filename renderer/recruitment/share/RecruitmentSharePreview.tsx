import { useEffect, useMemo, useRef, useState } from 'react';
import type { SocialNetwork } from '../../../bridge/jobCandidatePictureSharing.ts';
import type { MasterEmployee } from '../../../rules/records/staff.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { getLang } from '../../texts/language.ts';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { createShareCard, type RecruitmentShareCard, recruitmentSharePost } from './shareCardAndPostContent.ts';
import './share.css';
import { renderRecruitmentShareImage, shareBlobDataUrl } from './renderImageToShare.ts';

const targets = ['x', 'facebook', 'threads'] as const satisfies readonly SocialNetwork[];

interface Picture {
  readonly blob: Blob;
  readonly url: string;
  /** Aborted when the picture leaves the screen. */
  readonly signal: AbortSignal;
}

/** Draws the card. Returns null until the picture is ready. */
const useCardPicture = (card: RecruitmentShareCard, attempt: number): Picture | 'failed' | null => {
  const [picture, setPicture] = useState<Picture | 'failed' | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `attempt` only decides when the card is drawn again
  useEffect(() => {
    const stopping = new AbortController();
    const { signal } = stopping;
    let url = '';
    setPicture(null);
    const show = (blob: Blob) => {
      if (signal.aborted) return;
      url = URL.createObjectURL(blob);
      setPicture({ blob, url, signal });
    };
    renderRecruitmentShareImage(card, signal).then(show, (error: unknown) => {
      if (signal.aborted) return;
      console.error('[Recruitment] The share card could not be drawn:', error);
      setPicture('failed');
    });
    return () => {
      stopping.abort();
      URL.revokeObjectURL(url);
    };
  }, [card, attempt]);
  return picture;
};

/** Copies the picture, then opens the social network in the browser. Returns false when this fails while the preview is open. */
const share = async ({ blob, signal }: Picture, target: SocialNetwork, post: string): Promise<boolean> => {
  try {
    const copied = await window.recruitmentShareAPI.copyImage(await shareBlobDataUrl(blob, signal));
    if (!copied.ok || signal.aborted) return signal.aborted;
    return (await window.recruitmentShareAPI.openSocial(target, post)).ok;
  } catch {
    return signal.aborted;
  }
};

interface Props {
  readonly employee: MasterEmployee;
  readonly portrait: string;
  readonly onClose: () => void;
}

export const RecruitmentSharePreview = ({ employee, portrait, onClose }: Props) => {
  const companyName = usePlayerStore((player) => player.companyName);
  const lang = getLang();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the card's texts depend on `lang`
  const card = useMemo(() => createShareCard(employee, portrait, companyName), [employee, portrait, companyName, lang]);
  const [attempt, setAttempt] = useState(0);
  const picture = useCardPicture(card, attempt);
  const [state, setState] = useState<'busy' | 'failed' | null>(null);
  const isBusy = useRef(false);

  const perform = async (target: SocialNetwork) => {
    if (!picture || picture === 'failed' || isBusy.current) return;
    isBusy.current = true;
    setState('busy');
    const isDone = await share(picture, target, recruitmentSharePost(card));
    isBusy.current = false;
    setState(isDone ? null : 'failed');
  };
  return (
    <Dialog label={t('share_heading')} className="share-card" onDismiss={onClose}>
      {picture && picture !== 'failed' ? (
        <img src={picture.url} alt={`${card.grade} ${card.name} — ${card.headline}`} />
      ) : (
        <div className="drawing" role="status">
          {t(picture === 'failed' ? 'share_image_failed' : 'share_loading')}
          {picture === 'failed' && (
            <button type="button" className="quiet" onClick={() => setAttempt(attempt + 1)}>
              {t('share_retry')}
            </button>
          )}
        </div>
      )}
      <h2>{t('share_heading')}</h2>
      <div className="sites">
        {targets.map((target) => (
          <button
            key={target}
            type="button"
            className="quiet"
            disabled={!picture || picture === 'failed' || state === 'busy'}
            onClick={() => void perform(target)}
          >
            <img src={`/images/icons/social/${target}.svg`} alt="" />
            {t(`share_open_${target}`)}
          </button>
        ))}
      </div>
      {state === 'failed' && (
        <p className="warning" role="alert">
          {t('share_action_failed')}
        </p>
      )}
    </Dialog>
  );
};
