import type { Person } from './person.ts';

// biome-ignore format: a person takes three lines
export const dispatchers: readonly Person[] = [
  { id: 'DSP009', name: ['Hitomi', '히토미', 'ヒトミ'], grade: 'SSR', gender: 'F', from: 'Japan', rating: '국외선',
    picture: 'd_hitomi.png', skills: ['D03', 'D09', 'D03', 'D09'],
    intro: '지도 위의 선은 제가 그을게요. 기장님은 그 선 위에서 풍경을 즐기시면 됩니다.' },
  { id: 'DSP016', name: ['Willa', '윌라', 'ウィラ'], grade: 'C', gender: 'F', from: 'Canada', rating: '국내선',
    picture: 'd_willa.png', skills: ['D03'],
    intro: '전화벨 두 번 울리기 전에 받는 게 목표예요. 아직 세 번이지만요!' },
];
