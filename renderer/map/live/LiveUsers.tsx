import type { Marker } from 'maplibre-gl';
import { useEffect, useState } from 'react';
import { useAirport } from '../../state/referenceData.ts';
import type { GameMap } from '../gameMap.ts';
import { MarkerPopup } from '../MarkerPopup.tsx';
import { showLiveUser, useClosePopupWhenGone, useMapPopups } from '../mapPopups.ts';
import { FlightCard } from './FlightCard.tsx';
import { useLiveMapStore, useLiveUsersSubscription } from './liveMapStore.ts';
import { attachLiveUserRoute, createLiveUserLayer } from './liveUserLayer.ts';

interface ChosenProps {
  readonly map: GameMap;
  readonly userId: number;
  readonly marker: Marker;
}

const close = () => useMapPopups.setState({ liveUser: null });

const ChosenUser = ({ map, userId, marker }: ChosenProps) => {
  const user = useLiveMapStore(({ users }) => users[userId]);
  const from = useAirport(user?.route?.dep_icao);
  const to = useAirport(user?.route?.arr_icao);
  useEffect(() => {
    return from && to ? attachLiveUserRoute(map, { from, to, fromIcao: from.icao, toIcao: to.icao }) : undefined;
  }, [map, from, to]);
  if (!user) return null;
  return (
    <MarkerPopup map={map} marker={marker} onClose={close}>
      <FlightCard flight={user} />
    </MarkerPopup>
  );
};

/** Shows the other players who are in the air. */
export const LiveUsers = ({ map }: { readonly map: GameMap }) => {
  useLiveUsersSubscription();
  const users = useLiveMapStore((live) => live.users);
  const chosen = useMapPopups((popups) => popups.liveUser);
  const [layer, setLayer] = useState<ReturnType<typeof createLiveUserLayer> | null>(null);
  useEffect(() => {
    const created = createLiveUserLayer(map, showLiveUser);
    setLayer(created);
    return created.remove;
  }, [map]);
  useEffect(() => layer?.show(users), [layer, users]);
  useClosePopupWhenGone('liveUser', chosen !== null && !users[chosen]);
  const marker = chosen === null ? undefined : layer?.markers.get(chosen);
  if (chosen === null || !marker) return null;
  return <ChosenUser key={chosen} map={map} userId={chosen} marker={marker} />;
};
