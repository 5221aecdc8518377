import type { ComponentProps } from 'react';
import { t } from '../texts/texts.ts';

export const CloseButton = ({ children = '✕', ...button }: ComponentProps<'button'>) => (
  <button type="button" className="close" aria-label={t('common_close')} {...button}>
    {children}
  </button>
);
