/** Shows the field in which the player searches a map for an airport by its code. */
import { type ComponentProps, type SyntheticEvent, useCallback, useState } from 'react';
import type { AirportWithRunways } from '../../rules/records/airports.ts';
import { t } from '../texts/texts.ts';
import { toCapitalLetters } from '../widgets/capitalLetters.ts';

export const useAirportCodeEntry = (onFound: (airport: AirportWithRunways) => void) => {
  const [code, setCode] = useState('');
  const [isMissing, setIsMissing] = useState(false);
  const write = useCallback((text: string): void => {
    setCode(text);
    setIsMissing(false);
  }, []);

  const handleIcaoSearch = async (event: SyntheticEvent) => {
    event.preventDefault();
    const icao = toCapitalLetters(code);
    if (!icao) return;
    const airport = await window.airportsAPI.getByIcao(icao).catch(() => null);
    setIsMissing(!airport);
    if (!airport) return;
    setCode('');
    onFound(airport);
  };
  return { code, isMissing, write, handleIcaoSearch };
};

interface Props extends ComponentProps<'input'> {
  readonly entry: ReturnType<typeof useAirportCodeEntry>;
}

/** Shows the field with its button and its error. Must be inside a form whose `onSubmit` calls `handleIcaoSearch`. */
export const AirportCodeField = ({ entry: { code, isMissing, write, handleIcaoSearch }, ...field }: Props) => (
  <>
    <input
      {...field}
      className="in-capitals"
      value={code}
      maxLength={4}
      spellCheck={false}
      aria-invalid={isMissing}
      placeholder={t('map_search_placeholder')}
      onChange={({ target }) => write(target.value)}
    />
    {/* A disabled submit button would block the Enter key, so a player with too short a code would see no error. */}
    <button type="button" className="primary" disabled={code.length < 2} onClick={handleIcaoSearch}>
      {t('map_search_go')}
    </button>
    {isMissing && (
      <p className="error" role="alert">
        {t('map_not_found')}
      </p>
    )}
  </>
);
