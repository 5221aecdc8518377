import { useEffect, useRef } from 'react';
import { onEventWithinPage } from '../state/eventsWithinPage.ts';
import { getMusicVolume01 } from './musicVolume.ts';

/** Plays the title screen's own piece while `isHeard` is true, and goes on where it was paused. */
export const useTitleMusic = (isHeard: boolean): void => {
  const track = useRef<HTMLAudioElement>(null);
  useEffect(() => {
    const audio = new Audio('/sound/maintitle/maintitle.mp3');
    audio.loop = true;
    track.current = audio;
    return () => {
      audio.pause();
      audio.src = '';
      track.current = null;
    };
  }, []);
  useEffect(() => {
    const audio = track.current;
    if (!isHeard || !audio) return;
    const follow = () => {
      audio.volume = getMusicVolume01();
      // A silent piece would cost the browser as much work as an audible one.
      if (audio.volume === 0) audio.pause();
      else if (audio.paused) audio.play().catch(() => undefined);
    };
    follow();
    const stopListening = onEventWithinPage('wl:settings-changed', follow);
    return () => {
      stopListening();
      audio.pause();
    };
  }, [isHeard]);
};
