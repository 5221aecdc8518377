import type { Person } from './person.ts';

// biome-ignore format: a person takes three lines
export const pilots: readonly Person[] = [
  { id: 'PLT001', name: ['Nova', '노바', 'ノヴァ'], grade: 'C', gender: 'F', from: 'Sweden', rating: 'Single',
    picture: 'p_nova.png', skills: ['P17'],
    intro: '면허 잉크가 아직 덜 말랐어요. 대신 비행 전 점검표는 눈 감고도 외웁니다. 물론 눈은 뜨고 할게요.' },
  { id: 'PLT005', name: ['Vera', '베라', 'ヴェラ'], grade: 'C', gender: 'F', from: 'Croatia', rating: 'Multi',
    skills: ['P01'],
    intro: '섬이 천 개쯤 되는 나라에서 우편물을 날랐습니다. 엔진이 둘이면 마음도 두 배로 편하더군요.' },
];
