import type { ComponentProps } from 'react';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import { isWishOpen, useOpenRequests } from '../state/openRequests.ts';
import { useServerOnline } from '../state/statusStores.ts';
import { t } from '../texts/texts.ts';

interface Props extends ComponentProps<'button'> {
  /** Such a wish is made once at a time, however often its dialog is opened. */
  readonly wish?: ServerCallName;
  /** The server's id of whom or what it is about. */
  readonly whom?: string | null | undefined;
}

/**
 * For what only the game server can do: while it is out of reach, or hasn't answered the same wish, the button is locked, and
 * says why.
 */
export const ServerButton = ({ disabled, title, wish, whom, ...button }: Props) => {
  const isOnline = useServerOnline();
  const isAsked = useOpenRequests((open) => wish !== undefined && isWishOpen(open, wish, whom));
  const reason = (!isOnline && t('srv_action_locked')) || (isAsked && t('ans_missing')) || undefined;
  return <button type="button" {...button} title={reason ?? title} disabled={disabled || reason !== undefined} />;
};
