import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { CompanyDisplay } from './CompanyNameAndOwner.tsx';

test.each([
  ['Larkspur Air', '4821', 'Mina', 'Larkspur Air#4821 (Mina)'],
  ['Larkspur Air', null, 'Mina', 'Larkspur Air (Mina)'],
  ['Larkspur Air', '4821', '', 'Larkspur Air#4821'],
  [null, '4821', 'Mina', 'Mina'],
  ['', null, null, ''],
])('the company %s with the tag %s and the owner %s is shown as "%s"', (companyName, companyTag, nickname, text) => {
  const markup = renderToStaticMarkup(<CompanyDisplay companyName={companyName} companyTag={companyTag} nickname={nickname} />);
  expect(markup.replace(/<[^>]*>/g, '')).toBe(text);
});
