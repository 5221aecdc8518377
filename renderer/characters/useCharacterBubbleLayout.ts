import { useContext, useLayoutEffect } from 'react';
import { CharacterBubbleVisibility } from './characterVisibility.ts';
import { keepBubblePlaced } from './placeBubble.ts';
import type { CharacterBubbleScreenKey } from './screensWithSpeechBubbles.ts';

/** Keeps the screen's speech bubble beside its character while there is a text. Another `portraitKey` means another character. */
export const useCharacterBubbleLayout = (
  root: HTMLElement | null,
  text: string | null,
  portraitKey: string,
  screen: CharacterBubbleScreenKey = 'hangar',
  active = true,
): void => {
  const visible = useContext(CharacterBubbleVisibility);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another character needs another position of the bubble
  useLayoutEffect(
    () => (root && text && active && visible ? keepBubblePlaced(root, screen) : undefined),
    [root, text, portraitKey, screen, active, visible],
  );
};
