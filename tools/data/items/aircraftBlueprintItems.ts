/** The blueprints from which a player can build an aircraft. */
import {
  type AircraftWithBlueprints,
  BLUEPRINT_AIRCRAFT_NAMES,
  BLUEPRINT_SUFFIX,
} from '../../../rules/flight/itemsFoundOnMission.ts';
import type { Language, SqliteBoolean } from '../../../rules/records/columnTypes.ts';
import type { ItemDefinition } from '../../../rules/records/items.ts';

/** The blueprints of each aircraft, by its code in the item ids. `price` is that of a single blueprint. */
const sets: Readonly<Record<AircraftWithBlueprints, Readonly<{ price: number; weight: number; inUse: SqliteBoolean }>>> = {
  C172: { price: 8_000, weight: 60, inUse: 1 },
  SF50: { price: 100_000, weight: 20, inUse: 1 },
  PC12: { price: 80_000, weight: 16, inUse: 1 },
  // No player can build this aircraft yet.
  A320: { price: 400_000, weight: 4, inUse: 0 },
};

/** The parts' names in Korean, English and Japanese. */
const parts = {
  ENGINE: ['엔진', 'Engine', 'エンジン'],
  PROP: ['프로펠러', 'Propeller', 'プロペラ'],
  BODY: ['동체', 'Fuselage', '胴体'],
  GEAR: ['착륙장치', 'Landing Gear', '着陸装置'],
  AVIONICS: ['항전장비', 'Avionics', 'アビオニクス'],
  WING: ['주익', 'Wing', '主翼'],
  TAIL: ['꼬리날개', 'Tail', '尾翼'],
  CABIN: ['객실', 'Cabin', '客室'],
  APU: ['보조동력장치', 'Auxiliary Power Unit', '補助動力装置'],
} as const;

type Line = readonly [set: AircraftWithBlueprints, part: keyof typeof parts, ko: string, en: string, ja: string];

// biome-ignore format: a blueprint takes one line
const lines: readonly Line[] = [
  ['C172', 'ENGINE', '실린더 네 개. 귀퉁이에 누군가 커피잔을 올려놓았던 자국이 있다.', 'Four cylinders, and one ring left by a coffee cup.', '4気筒。すみに誰かのコーヒーカップの跡。'],
  ['C172', 'PROP', '비틀림 각도가 숫자로 빼곡하다. 손으로 그린 곡선이 아름답다.', 'Every degree of the twist, drawn by a steady hand.', 'ねじれの角度が数字でびっしり。手描きの曲線が美しい。'],
  ['C172', 'BODY', '문이 두 개, 창문이 넉넉하다. 날개는 머리 위에.', 'Two doors, plenty of window, and the wing out of the way.', 'ドアは二枚、窓はたっぷり。翼は頭の上。'],
  ['C172', 'GEAR', '수많은 연습생의 착륙을 용서해 온 다리.', 'Legs that have forgiven generations of students.', '数えきれない練習生の着陸を許してきた脚。'],
  ['SF50', 'ENGINE', '엔진이 등에 업혀 있다. 도면을 거꾸로 든 게 아니다.', 'Yes, it sits on the back. You are holding the sheet the right way up.', 'エンジンは背中の上。図面は逆さまではない。'],
  ['SF50', 'AVIONICS', '화면과 버튼. 마지막 장에는 ‘스스로 착륙하는 법’이 적혀 있다.', 'Screens and buttons. The last page explains how it lands by itself.', '画面とボタン。最後のページは「ひとりで着陸する方法」。'],
  ['SF50', 'BODY', '달걀처럼 매끈한 탄소섬유. 이음매를 찾는 데 한참 걸린다.', 'Carbon fiber, as smooth as an egg. Good luck finding the seam.', '卵のようになめらかな炭素繊維。継ぎ目がなかなか見つからない。'],
  ['SF50', 'GEAR', '작은 바퀴 세 개가 접혀 들어가는 순서까지 그려 두었다.', 'Three small wheels, and the order in which they tuck themselves in.', '小さな車輪が三つ。たたむ順番まで描いてある。'],
  ['PC12', 'ENGINE', '하나뿐이라 더 튼튼하게 그렸다는 메모가 붙어 있다.', 'A note in the margin: “There is only one, so make it a good one.”', '余白にメモ。「一基だけなので、とびきり丈夫に」'],
  ['PC12', 'PROP', '낫처럼 휜 다섯 날. 소음과 연료가 같이 줄어든다.', 'Five curved blades that whisper.', '鎌のように反った五枚羽根。音まで静か。'],
  ['PC12', 'BODY', '뒤쪽에 커다란 화물문. 소파도 들어가고 송아지도 들어간다.', 'With a cargo door big enough for a sofa, or a calf.', '後ろに大きな貨物ドア。ソファも子牛も積める。'],
  ['PC12', 'GEAR', '풀밭, 자갈, 눈. 아스팔트 칸은 맨 아래에 있다.', 'Grass, gravel, snow. Asphalt is mentioned last.', '草地、砂利、雪。舗装路の欄はいちばん下。'],
  ['PC12', 'AVIONICS', '알프스 골짜기에서 시험한 계기판. 지형 경고는 이미 겪어 봤다.', 'Tested in the Alps, where the terrain warning earns its keep.', 'アルプスの谷で試した計器盤。地形警報の出番は多い。'],
  ['A320', 'ENGINE', '팬 지름이 어른 키를 넘는다. 도면도 혼자서는 못 편다.', 'Taller than you are. So is the drawing.', 'ファンの直径は大人の背より大きい。図面も一人では広げられない。'],
  ['A320', 'WING', '끝이 위로 살짝 꺾였다. 그 꺾임이 일 년에 차 수백 대분 연료를 아낀다.', 'The tip turns up a little, and the fuel bill comes down a lot.', '先がくいっと上を向く。その分だけ燃料代が下を向く。'],
  ['A320', 'BODY', '둥근 고리 마흔 개를 이으면 복도 하나가 된다.', 'Put enough rings in a row and you have an aisle.', '輪をいくつもつなげていくと、一本の通路になる。'],
  ['A320', 'TAIL', '회사 로고를 그릴 자리가 비어 있다. 벌써 색을 고르는 사람이 있다.', 'There is an empty space for your logo. Somebody is already choosing colors.', '会社のロゴを描く場所が空けてある。もう色を選んでいる人がいる。'],
  ['A320', 'GEAR', '하루에 여덟 번 내려앉아도 불평하지 않도록.', 'Built to touch down eight times a day and not mention it.', '一日に八回着陸しても、文句を言わないように。'],
  ['A320', 'AVIONICS', '조종간 대신 작은 막대. 식탁을 펼 자리가 생겼다.', 'A little stick at the side, and room for a tray in front.', '操縦桿のかわりに小さなスティック。前には食事用のテーブル。'],
  ['A320', 'CABIN', '창가, 가운데, 복도. 가운데 자리 팔걸이 규정은 끝내 합의하지 못했다.', 'Window, middle, aisle. The question of the armrest is left open.', '窓側、中央、通路側。ひじ掛けの問題は未解決のまま。'],
  ['A320', 'APU', '꼬리 끝에서 혼자 먼저 출근하는 작은 엔진.', 'A small engine in the tail that comes to work before everybody else.', '尾の先で、誰よりも早く出勤する小さなエンジン。'],
];

/**
 * Returns a blueprint's name: the aircraft, the part and the word for blueprint. The screens expect this order when they take the
 * name apart.
 */
const nameOf = (set: Line[0], part: string, language: Language) => {
  const gap = language === 'ja' ? '' : ' ';
  return `${BLUEPRINT_AIRCRAFT_NAMES[set][language]}${gap}${part}${BLUEPRINT_SUFFIX[language]}`;
};

export const aircraftBlueprintItems: readonly ItemDefinition[] = lines.map(
  ([code, part, description, description_en, description_jp]) => {
    const { price, weight, inUse } = sets[code];
    const [ko, en, ja] = parts[part];
    return {
      item_id: `ITM_BP_${code}_${part}`,
      item_type: 'BLUEPRINT',
      category: 'BLUEPRINT',
      grade: null,
      region_code: null,
      buy_price: price,
      sell_price: null,
      effect_type: null,
      effect_value: null,
      drop_weight: weight,
      in_use: inUse,
      name_kr: nameOf(code, ko, 'ko'),
      name_en: nameOf(code, en, 'en'),
      name_jp: nameOf(code, ja, 'ja'),
      description,
      description_en,
      description_jp,
    };
  },
);
