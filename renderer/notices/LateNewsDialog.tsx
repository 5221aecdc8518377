import { confirmLateNews, useLateNews } from '../state/lateNews.ts';
import { t } from '../texts/texts.ts';
import { Message } from '../widgets/Message.tsx';

/** Tells the player that the server hasn't answered a wish, and later what became of it. Each message has its own dialog. */
export const LateNewsDialog = () => {
  const { isAnswerMissing, news } = useLateNews();
  const text = news[0] ?? (isAnswerMissing ? t('ans_missing') : null);
  if (text === null) return null;
  return <Message key={news.length} text={text} button={t('app_hire_alert_ok')} onClose={confirmLateNews} />;
};
