import type { Person } from './person.ts';

// biome-ignore format: a person takes three lines
export const hrStaff: readonly Person[] = [
  { id: 'HRM005', name: ['Yui', '유이', 'ユイ'], grade: 'R', gender: 'F', from: 'Japan',
    picture: 'h_yui.png', skills: ['H01', 'H09'],
    intro: '대표님, 첫 출근 축하드려요! 모르는 건 뭐든 물어보세요. 저도 모르면 같이 찾아보면 되죠.' },
];
