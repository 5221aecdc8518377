import type { EmailRow } from '../../rules/records/mail.ts';
import { removeLeadingEmoji } from '../texts/removeLeadingEmoji.ts';
import { t } from '../texts/texts.ts';
import { BinIcon } from '../widgets/icons.tsx';
import { ServerButton } from '../widgets/ServerButton.tsx';
import { formatDate, isDeletable, readMilesReward } from './mailRewardsAndDates.ts';

interface Props {
  readonly mail: EmailRow;
  /** Whether a reward is being claimed, from this mail or from another one. */
  readonly isClaiming: boolean;
  /** Why the reward couldn't be claimed. */
  readonly claimError: string | null;
  readonly onClaim: () => void;
  readonly onDelete: () => void;
}

const Reward = ({ mail, isClaiming, claimError, onClaim }: Omit<Props, 'onDelete'>) => (
  <div className="reward">
    <span>{t('email_reward_attachment')}</span>
    <img src="/images/icons/menu/milieage.png" alt={t('hud_contract_mile')} />
    <b>x {readMilesReward(mail)}</b>
    {mail.claimed_at ? (
      <span className="success">{t('email_reward_claimed')}</span>
    ) : (
      <ServerButton
        className="primary"
        wish="POST /v1/reward-mails/claim"
        whom={mail.server_reward_mail_id}
        disabled={isClaiming}
        onClick={onClaim}
      >
        {t('email_reward_claim')}
      </ServerButton>
    )}
    {claimError && (
      <p className="error" role="alert">
        {claimError}
      </p>
    )}
  </div>
);

/** Shows the mail that the player has opened. */
export const SelectedMail = ({ mail, onDelete, ...reward }: Props) => (
  <article>
    <header className="about">
      <h2>{mail.subject}</h2>
      <p>
        <span>
          {t('email_sender')} <b>{mail.from_name}</b>
        </span>
        <time>{formatDate(mail.created_at)}</time>
      </p>
    </header>
    {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the text needs the focus, so that the keyboard can scroll it */}
    <div className="letter" tabIndex={0}>
      {mail.body}
    </div>
    <footer>
      {readMilesReward(mail) > 0 && <Reward mail={mail} {...reward} />}
      <button type="button" className="quiet" disabled={!isDeletable(mail)} onClick={onDelete}>
        <BinIcon />
        {removeLeadingEmoji(t('email_delete_btn'))}
      </button>
    </footer>
  </article>
);
