/** Escape, Backspace and the mouse's back button lead out of the running game's screens and dialogs. */
import { useEffect } from 'react';
import { openDialog } from './gameDialogs.ts';
import { stepBack, useTabs } from './tabs.ts';

const MOUSE_BACK = 3;

/** It covers the screens: they don't move behind it. Only what can be dismissed closes. */
const dismissDialog = (): boolean => {
  const dialog = [...document.querySelectorAll<HTMLDialogElement>('dialog:modal')].at(-1);
  dialog?.requestClose();
  return dialog !== undefined;
};

const takesText = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement && (target.isContentEditable || target.matches('input, textarea'));

const onKeyDown = (event: KeyboardEvent): void => {
  const { key, target, repeat, isComposing } = event;
  if (repeat || isComposing) return;
  if (key === 'Escape') {
    event.preventDefault();
    if (dismissDialog()) return;
    if (useTabs.getState().shown === 'main') openDialog('quit');
    else stepBack();
  } else if (key === 'Backspace' && !takesText(target) && !dismissDialog()) stepBack();
};

const onMouseUp = (event: MouseEvent): void => {
  if (event.button !== MOUSE_BACK) return;
  event.preventDefault();
  if (!dismissDialog()) stepBack();
};

export const useBackInputs = (): void =>
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    window.addEventListener('mouseup', onMouseUp);
    return () => {
      window.removeEventListener('keydown', onKeyDown);
      window.removeEventListener('mouseup', onMouseUp);
    };
  }, []);
