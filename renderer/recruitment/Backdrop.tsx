import { useEffect, useState } from 'react';

/** Shows a picture that fades in over the previous one once it has loaded. If loading fails, the previous one stays. */
export const Backdrop = ({ source }: { readonly source: string }) => {
  const [layers, setLayers] = useState<readonly string[]>([source]);
  useEffect(() => {
    const picture = new Image();
    picture.onload = () => setLayers((before) => (before.at(-1) === source ? before : [...before.slice(-1), source]));
    picture.src = source;
    return () => {
      picture.onload = null;
    };
  }, [source]);
  return layers.map((layer) => <img key={layer} className="backdrop" src={layer} alt="" />);
};
