import type { ComponentProps } from 'react';
import type { ServerCallName } from '../../rules/records/server/calls.ts';
import { isWishOpen, useOpenRequests } from '../state/openRequests.ts';
import { useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { t } from '../texts/texts.ts';

interface Props extends ComponentProps<'button'> {
  /** The wish that the button sends. While this wish is open, the button is locked. */
  readonly wish?: ServerCallName;
  /** The server's id of the person or thing that the wish is about. */
  readonly whom?: string | null | undefined;
}

/**
 * Shows a button for what only the game server can do. While the server is out of reach or `wish` is open, the button is locked,
 * and its tooltip says why.
 */
export const ServerButton = ({ disabled, title, wish, whom, ...button }: Props) => {
  const isOnline = useServerOnline();
  const isAsked = useOpenRequests((open) => wish !== undefined && isWishOpen(open, wish, whom));
  const reason = (!isOnline && t('srv_action_locked')) || (isAsked && t('ans_missing')) || undefined;
  return <button type="button" {...button} title={reason ?? title} disabled={disabled || reason !== undefined} />;
};
