import { useLayoutEffect, useRef } from 'react';
import { groupDigits, readAmount } from './amountText.ts';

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
  return (
    <input
      ref={field}
      inputMode="numeric"
      autoComplete="off"
      aria-label={label}
      placeholder={placeholder}
      value={groupDigits(digits)}
      disabled={disabled}
      onChange={({ target }) => {
        const typed = readAmount(target.value, target.selectionStart ?? target.value.length, most);
        if (!typed) return;
        caret.current = typed.caret;
        onChange(typed.digits);
      }}
    />
  );
};
