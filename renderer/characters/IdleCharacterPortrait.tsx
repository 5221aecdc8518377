import { type ComponentProps, useContext, useEffect, useRef, useState } from 'react';
import { useNextMaintenanceNotice } from '../state/aircraftMaintenanceNotices.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import './characters.css';
import { CharacterPortraitVisibility } from './characterVisibility.ts';
import { IDLE_VIDEO_BY_PNG } from './idleVideos.ts';
import { playVideoWhileSeen } from './playVideoWhileSeen.ts';

interface Props extends Pick<ComponentProps<'img'>, 'className' | 'style' | 'onError'> {
  readonly src: string;
  readonly alt: string;
  readonly onClick?: () => void;
}

const StillPortrait = ({ alt, ...picture }: Props) => <img {...picture} alt={alt} />;

/** Plays a video of the character. If the video fails, a picture is shown instead. */
const LoopingPortrait = ({ video: source, ...picture }: Props & { readonly video: string }) => {
  const video = useRef<HTMLVideoElement>(null);
  const [hasFailed, setHasFailed] = useState(false);
  useEffect(
    () => (video.current && !hasFailed ? playVideoWhileSeen(video.current, source, () => setHasFailed(true)) : undefined),
    [source, hasFailed],
  );
  if (hasFailed) return <StillPortrait {...picture} />;
  const { src, alt, onError: _, ...rest } = picture;
  // biome-ignore lint/a11y/noInteractiveElementToNoninteractiveRole: this video has no controls, so it is only a moving picture
  return <video {...rest} ref={video} poster={src} role="img" aria-label={alt} muted loop playsInline preload="none" />;
};

const AvailablePortrait = (props: Props & { readonly video: string }) => {
  const isCovered = useNextMaintenanceNotice() !== undefined;
  const { video: _, ...picture } = props;
  return isCovered ? <StillPortrait {...picture} /> : <LoopingPortrait {...props} />;
};

/** Shows a character as a picture, or as a looping video while the player can see the character. */
export const IdleCharacterPortrait = ({ active = true, ...picture }: Props & { readonly active?: boolean }) => {
  const isVisible = useContext(CharacterPortraitVisibility);
  const video = IDLE_VIDEO_BY_PNG.get(picture.src);
  if (!active || !isVisible || !video || wantsLessMotion()) return <StillPortrait {...picture} />;
  return <AvailablePortrait key={`${picture.src} ${video}`} {...picture} video={video} />;
};
