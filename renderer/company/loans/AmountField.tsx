import { useLayoutEffect, useRef, useState } from 'react';
import { editAmountText, groupDigits } from './amountText.ts';

interface Props {
  readonly label: string;
  readonly placeholder: string;
  /** The amount without commas. `onChange` gets the new amount, also without commas. */
  readonly digits: string;
  readonly most?: number;
  readonly disabled: boolean;
  readonly onChange: (digits: string) => void;
}

export const AmountField = ({ label, placeholder, digits, most, disabled, onChange }: Props) => {
  const field = useRef<HTMLInputElement>(null);
  /** Where the caret must be after the last keystroke. Each keystroke sets a new object, so that the effect below always runs. */
  const [caret, setCaret] = useState<{ readonly at: number } | null>(null);
  // When the page changes the text, the browser puts the caret at the end. This effect puts the caret back.
  useLayoutEffect(() => {
    if (caret) field.current?.setSelectionRange(caret.at, caret.at);
  }, [caret]);
  const typed = useRef('');
  /** The field's text while an input method is still composing a letter, as for Korean. The page must not change this text. */
  const [composed, setComposed] = useState<string | null>(null);
  const read = ({ value, selectionStart }: HTMLInputElement): void => {
    const at = selectionStart ?? value.length;
    const changed = editAmountText({ digits, typed: typed.current }, value, at, most);
    setCaret({ at: changed?.caret ?? at + groupDigits(digits).length - value.length });
    if (!changed) return;
    typed.current = changed.typed;
    onChange(changed.digits);
  };
  return (
    <input
      ref={field}
      inputMode="numeric"
      autoComplete="off"
      aria-label={label}
      placeholder={placeholder}
      value={composed ?? groupDigits(digits)}
      disabled={disabled}
      onChange={({ target, nativeEvent }) => {
        if ((nativeEvent as InputEvent).isComposing) setComposed(target.value);
        else read(target);
      }}
      onCompositionEnd={({ currentTarget }) => {
        setComposed(null);
        read(currentTarget);
      }}
    />
  );
};
