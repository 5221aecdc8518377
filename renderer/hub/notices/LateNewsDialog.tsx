import { Message } from '../../shell/Message.tsx';
import { t } from '../../texts/texts.ts';
import { confirmLateNews, useLateNews } from './lateNews.ts';

/** One dialog for each. */
export const LateNewsDialog = () => {
  const { news } = useLateNews();
  const [text] = news;
  if (text === undefined) return null;
  return <Message key={news.length} text={text} button={t('app_hire_alert_ok')} onClose={confirmLateNews} />;
};
