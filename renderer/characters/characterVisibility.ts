/** Whether the characters on a screen can be seen. Both contexts are false while a dialog covers the screen. */
import { createContext } from 'react';

/** When false, each portrait is a picture instead of a video, since nobody would see the video. */
export const CharacterPortraitVisibility = createContext(true);

/** When false, no speech bubble is placed. */
export const CharacterBubbleVisibility = createContext(true);
