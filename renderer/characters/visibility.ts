/** What the game's root tells every character on a screen: both are false while a dialog covers the tabs. */
import { createContext } from 'react';

/** False: portraits are still pictures, since nobody sees their videos. */
export const CharacterPortraitVisibility = createContext(true);

/** False: no speech bubble is placed. */
export const CharacterBubbleVisibility = createContext(true);
