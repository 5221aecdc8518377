import { type ReactNode, useState } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { sanitiseName } from '../../../rules/sanitiseName.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { fill, t, textForCount } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import { closeCompanyDialog } from '../shownCompanyDialog.ts';
import { type CommunityHubUser, type LoadingState, useHubNeighbours, usePopularHubs } from './companiesAtHubs.ts';
import './companiesAtHubs.css';

interface ListProps {
  readonly loading: LoadingState;
  readonly onRetry: () => void;
  readonly children: ReactNode;
}

const Answer = ({ loading, onRetry, children }: ListProps) => {
  if (loading === 'error') {
    return (
      <div className="no-answer" role="alert">
        <p>{t('hc_error')}</p>
        <button type="button" className="quiet" onClick={onRetry}>
          {t('hc_retry')}
        </button>
      </div>
    );
  }
  return loading === 'loaded' ? (
    children
  ) : (
    <p className="no-answer" role="status">
      {t('hc_loading')}
    </p>
  );
};

const Company = ({ user }: { readonly user: CommunityHubUser }) => (
  <li>
    <div>
      <strong>{sanitiseName(user.company_name) || '—'}</strong>
      <small>{sanitiseName(user.player_name) || '—'}</small>
    </div>
    <span>{user.level === null ? '—' : fill(t('hc_level_value'), { n: user.level })}</span>
    {user.is_self && <b>{t('hc_self')}</b>}
  </li>
);

const SameHub = ({ hub }: { readonly hub: string | null }) => {
  const { loading, page, load, retry } = useHubNeighbours(hub);
  const name = useAirports(({ [hub ?? '']: airport }) => airport?.name);
  const next = page?.next_after_user_id ?? null;
  return (
    <>
      <p className="summary">
        <strong>{msfsAirportCode(hub) || '—'}</strong>
        <span>{name ?? '—'}</span>
        {loading === 'loaded' && page && (
          <small>{fill(textForCount('hc_total', page.total_count), { n: formatNumber(page.total_count) })}</small>
        )}
      </p>
      <Answer loading={loading} onRetry={retry}>
        {page && page.users.length > 0 ? (
          <ul>
            {page.users.map((user, place) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: companies can have the same name, and their rows keep their order
              <Company key={place} user={user} />
            ))}
          </ul>
        ) : (
          <p className="no-answer">{t(hub ? 'hc_empty_same' : 'cp_hub_none')}</p>
        )}
        {next !== null && (
          <button type="button" className="quiet" onClick={() => void load(next)}>
            {t('log_load_more')}
          </button>
        )}
      </Answer>
    </>
  );
};

const PopularHubs = () => {
  const { loading, hubs, names, load } = usePopularHubs();
  return (
    <>
      <p className="summary">
        <span>{t('hc_popular_summary')}</span>
      </p>
      <Answer loading={loading} onRetry={() => void load()}>
        {hubs.length === 0 && <p className="no-answer">{t('hc_empty_popular')}</p>}
        <ol>
          {hubs.map(({ hub_icao, user_count }, place) => (
            <li key={hub_icao}>
              <i>{place + 1}</i>
              <div>
                <strong>{msfsAirportCode(hub_icao)}</strong>
                <small>{names.get(hub_icao) ?? '—'}</small>
              </div>
              <span>{fill(textForCount('hc_user_count', user_count), { n: formatNumber(user_count) })}</span>
            </li>
          ))}
        </ol>
      </Answer>
    </>
  );
};

/** Shows the companies that have the same hub, and the most popular hubs. */
export const HubCommunityModal = () => {
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const [shown, setShown] = useState<'same' | 'popular'>('same');
  const [wasPopularShown, setWasPopularShown] = useState(false);
  const show = (list: typeof shown) => {
    setShown(list);
    if (list === 'popular') setWasPopularShown(true);
  };
  return (
    <Dialog label={t('hc_title')} className="hub-community" onDismiss={closeCompanyDialog}>
      <header>
        <h2>{t('hc_title')}</h2>
        <CloseButton onClick={closeCompanyDialog} />
      </header>
      <div className="tabs" role="tablist">
        {(['same', 'popular'] as const).map((each) => (
          <button key={each} type="button" role="tab" aria-selected={each === shown} onClick={() => show(each)}>
            {t(`hc_${each}`)}
          </button>
        ))}
      </div>
      {/* Both lists stay on the page, so that they keep what they have loaded. */}
      <section hidden={shown !== 'same'}>
        <SameHub key={hub} hub={hub} />
      </section>
      <section hidden={shown !== 'popular'}>{wasPopularShown && <PopularHubs />}</section>
    </Dialog>
  );
};
