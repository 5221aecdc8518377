import type { Person } from './person.ts';

// biome-ignore format: a person takes three lines
export const mechanics: readonly Person[] = [
  { id: 'MEC001', name: ['Soo-Yeon Park', '박수연', 'パク・スヨン'], grade: 'SSR', gender: 'F', from: 'South Korea', rating: 'Piston',
    skills: ['M08', 'M08', 'M08', 'M08'],
    intro: '엔진은 거짓말을 안 해요. 시동 걸고 삼 초만 들려주세요, 어디가 아픈지 말씀드릴게요.' },
  { id: 'MEC007', name: ['Nour Khalil', '누르 칼릴', 'ヌール・ハリール'], grade: 'C', gender: 'F', from: 'Jordan', rating: 'Piston',
    skills: ['M08'],
    intro: '할아버지의 고물 트럭을 열두 살에 고쳤습니다. 비행기도 결국은 날개 달린 트럭 아닌가요?' },
];
