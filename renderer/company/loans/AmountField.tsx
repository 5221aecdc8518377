import { useLayoutEffect, useReducer, useRef, useState } from 'react';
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
  const caret = useRef<number | null>(null);
  // The browser puts the caret to the end of a text that it didn't write itself.
  useLayoutEffect(() => {
    if (caret.current !== null) field.current?.setSelectionRange(caret.current, caret.current);
    caret.current = null;
  });
  // Also when only a comma was deleted, which comes back: the caret would jump to the end.
  const [, draw] = useReducer((count: number) => count + 1, 0);
  const typed = useRef('');
  /** What an input method is still composing: until it is done, nobody else may change the text. */
  const [composed, setComposed] = useState<string | null>(null);
  const read = ({ value, selectionStart }: HTMLInputElement): void => {
    const changed = changeAmount({ digits, typed: typed.current }, value, selectionStart ?? value.length, most);
    if (!changed) return;
    typed.current = changed.typed;
    caret.current = changed.caret;
    draw();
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
