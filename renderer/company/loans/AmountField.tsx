import { useLayoutEffect, useRef, useState } from 'react';
import { changeAmount, groupDigits } from './amountText.ts';

interface Props {
  readonly label: string;
  readonly placeholder: string;
  /** Digits only, as what `onChange` gets. */
  readonly digits: string;
  readonly most?: number;
  readonly disabled: boolean;
  readonly onChange: (digits: string) => void;
}

export const AmountField = ({ label, placeholder, digits, most, disabled, onChange }: Props) => {
  const field = useRef<HTMLInputElement>(null);
  /** Where the caret belongs. A new object for each key, also for one that changes nothing, such as a letter. */
  const [caret, setCaret] = useState<{ readonly at: number } | null>(null);
  // The browser puts the caret to the end of a text that it didn't write itself.
  useLayoutEffect(() => {
    if (caret) field.current?.setSelectionRange(caret.at, caret.at);
  }, [caret]);
  const typed = useRef('');
  /** What an input method is still composing: until it is done, nobody else may change the text. */
  const [composed, setComposed] = useState<string | null>(null);
  const read = ({ value, selectionStart }: HTMLInputElement): void => {
    const at = selectionStart ?? value.length;
    const changed = changeAmount({ digits, typed: typed.current }, value, at, most);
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
