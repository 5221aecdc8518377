import { expect, test } from 'vitest';
import { displayCashHistory } from './cashDescriptions.ts';

const id = '0b0e7a52-9c1c-4f0e-8a53-6a0f1f1d2c01';

test.each([
  ['CHECK_RIDE_FEE', 'Jet', 'ko', 'Jet 기종 한정 자격'],
  ['CHECK_RIDE_FEE', '2', 'ja', 'Jet 型式限定資格'],
  ['CHECK_RIDE_FEE', 'Jet', 'en', 'Jet Type Rating'],
  ['CHECK_RIDE_FEE', '7', 'en', '7'],
  ['EMPLOYEE_BONUS', `${id}|x2`, 'en', 'Hana | x2'],
  ['MAINTENANCE', id, 'en', ''],
  ['TRAVEL', id, 'en', id],
])(
  'a ledger entry of type %s with the stored description "%s" is shown in the language "%s" as "%s"',
  (type, description, language, shown) => {
    const raises = () => {
      throw new Error('no such table');
    };
    expect(displayCashHistory({ type, description }, raises, () => 'Hana', language)).toEqual({ type, description: shown });
  },
);
