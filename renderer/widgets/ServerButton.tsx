import type { ComponentProps } from 'react';
import { useServerOnline } from '../state/statusStores.ts';
import { t } from '../texts/texts.ts';

/** For what only the game server can do: while it is out of reach the button is locked, and says why. */
export const ServerButton = ({ disabled, ...button }: ComponentProps<'button'>) => {
  const isOnline = useServerOnline();
  return (
    <button type="button" title={isOnline ? undefined : t('srv_action_locked')} {...button} disabled={disabled || !isOnline} />
  );
};
