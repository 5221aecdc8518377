import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '../texts/texts.ts';
import { wantsLessMotion } from '../widgets/lessMotion.ts';
import { NextButton } from './NextButton.tsx';
import './cinematic.css';
import { getHighestPresentationGrade } from './gachaResultsAsShown.ts';
import { GACHA_ANIMATION_SRC, playRecruitmentFilm } from './recruitmentFilm.ts';
import { showNextScreen, useRecruitment } from './recruitmentStore.ts';

const Film = () => {
  const picture = useRef<HTMLImageElement>(null);
  // The browser plays an animated picture from the beginning only if its address is new. So the address gets a random ending.
  const [source] = useState(() => `${GACHA_ANIMATION_SRC}?replay=${crypto.randomUUID()}`);
  useEffect(() => {
    const finish = () => showNextScreen('film');
    if (picture.current && !wantsLessMotion()) return playRecruitmentFilm(picture.current, finish);
    return finish();
  }, []);
  return (
    <div className="film">
      <img ref={picture} src={source} alt="" />
      <button type="button" className="quiet" onClick={() => showNextScreen('film')}>
        {t('gacha_cinematic_skip_btn')}
      </button>
    </div>
  );
};

/** Shows the recruitment film, then a personnel file that shines in the colour of the best grade among the results. */
export const GachaCinematic = ({ isFilm }: { readonly isFilm: boolean }) => {
  const results = useRecruitment((recruitment) => recruitment.results);
  const [isMissing, setIsMissing] = useState(false);
  const finish = useEffectEvent(() => showNextScreen('reveal'));
  useEffect(() => {
    if (!isFilm && isMissing) finish();
  }, [isFilm, isMissing]);
  const onError = (name: string) => {
    console.error(`[Recruitment] The picture "${name}" could not be loaded`);
    setIsMissing(true);
  };
  const grade = `recruit_file_${getHighestPresentationGrade(results)}`;
  return (
    <section className="cinematic">
      {/* The pictures of the personnel file load while the film plays. */}
      <div className={isFilm ? 'file' : 'file shining'}>
        {['recruit', grade].map((name) => (
          <img key={name} src={`/images/gacha/${name}.png`} alt="" onError={() => onError(name)} />
        ))}
        {!isFilm && <NextButton onClick={() => showNextScreen('reveal')}>{t('gacha_cinematic_confirm_btn')}</NextButton>}
      </div>
      {isFilm && <Film />}
    </section>
  );
};
