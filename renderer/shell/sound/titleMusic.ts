import { useEffect, useRef } from 'react';
import { getMusicVolume01 } from './musicVolume.ts';

/** The title screen's own piece. It goes on where it was paused. */
export const useTitleMusic = (isHeard: boolean): void => {
  const track = useRef<HTMLAudioElement>(null);
  useEffect(() => {
    const audio = new Audio('/sound/maintitle/maintitle.mp3');
    audio.loop = true;
    const follow = () => {
      audio.volume = getMusicVolume01();
    };
    follow();
    window.addEventListener('wl:settings-changed', follow);
    track.current = audio;
    return () => {
      window.removeEventListener('wl:settings-changed', follow);
      audio.pause();
      audio.src = '';
      track.current = null;
    };
  }, []);
  useEffect(() => {
    if (isHeard) track.current?.play().catch(() => undefined);
    else track.current?.pause();
  }, [isHeard]);
};
