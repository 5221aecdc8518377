import type { ReactNode } from 'react';
import { type TextKey, t } from '../../texts/texts.ts';

export const Section = ({ title, children }: { readonly title: TextKey; readonly children: ReactNode }) => (
  <section>
    <h3>{t(title)}</h3>
    {children}
  </section>
);
