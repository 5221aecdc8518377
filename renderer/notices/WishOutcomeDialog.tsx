import { dismissWishOutcomeMessage, useWishOutcomes } from '../state/wishOutcomes.ts';
import { t } from '../texts/texts.ts';
import { MessageDialog } from '../widgets/MessageDialog.tsx';

/** Tells the player that the server hasn't answered a wish, and later what became of it. Each message has its own dialog. */
export const WishOutcomeDialog = () => {
  const { isAnswerMissing, news } = useWishOutcomes();
  const text = news[0] ?? (isAnswerMissing ? t('ans_missing') : null);
  if (text === null) return null;
  return <MessageDialog key={news.length} text={text} button={t('app_hire_alert_ok')} onClose={dismissWishOutcomeMessage} />;
};
