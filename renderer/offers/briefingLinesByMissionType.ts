/**
 * What the dispatcher says about an offer. {dest} is a town, {cargo} what is carried, {type} the kind of flight. In Korean, these
 * placeholders must not be followed by a particle that depends on the last sound before it.
 */
import type { MissionType } from '../../rules/records/mission.ts';
import type { TranslatedText } from '../texts/findText.ts';

/**
 * The four lines for a mission type. The dispatcher says one of them about an offer. The second and the fourth must not end with
 * a question, because a sentence about the flight's duration can follow them.
 */
type Lines = readonly [TranslatedText, TranslatedText, TranslatedText, TranslatedText];

export const briefingLinesByMissionType: Readonly<Partial<Record<MissionType, Lines>>> = {
  PAX: [
    {
      ko: '기장님, {dest}까지 승객 수송 부탁드려도 될까요?',
      en: 'Captain, could you fly some passengers to {dest}?',
      ja: '機長、{dest}までお客様をお願いできますか？',
    },
    {
      ko: '{dest}행 여객편이에요.',
      en: 'This one takes passengers to {dest}.',
      ja: '{dest}行きの旅客便です。',
    },
    {
      ko: '{dest}행 승객 의뢰가 들어왔어요. 맡아 주시겠어요?',
      en: 'A passenger request for {dest} has come in. Will you take it?',
      ja: '{dest}行きの旅客依頼が入りました。いかがでしょうか？',
    },
    {
      ko: '승객분들을 {dest}까지 모시는 일이에요. 내용을 살펴봐 주세요.',
      en: 'The job is to fly passengers to {dest}. Please look at the details.',
      ja: 'お客様を{dest}までお送りするお仕事です。詳細をご確認ください。',
    },
  ],
  Cargo: [
    {
      ko: '기장님, {dest}까지 화물 운송 부탁드려요. 실을 것은 {cargo}입니다.',
      en: 'Captain, we have a load for {dest}, if you would: {cargo}.',
      ja: '機長、{dest}まで貨物をお願いします。積み荷は{cargo}です。',
    },
    {
      ko: '{dest}행 화물이에요. 내용물은 {cargo}.',
      en: 'This goes to {dest}. On the waybill: {cargo}.',
      ja: '{dest}行きの貨物です。中身は{cargo}です。',
    },
    {
      ko: '{dest}행 화물 의뢰가 들어왔어요. 맡아 주시겠어요?',
      en: 'A cargo request for {dest} has come in. Will you take it?',
      ja: '{dest}行きの貨物依頼が入りました。いかがでしょうか？',
    },
    {
      ko: '화물을 {dest}까지 옮기는 일이에요. 내용을 살펴봐 주세요.',
      en: 'The job is to haul freight to {dest}. Please look at the details.',
      ja: '貨物を{dest}まで運ぶお仕事です。詳細をご確認ください。',
    },
  ],
  VIP: [
    {
      ko: '기장님, {dest}까지 VIP 손님 모셔 주실 수 있을까요?',
      en: 'Captain, would you fly our VIP guests to {dest}?',
      ja: '機長、{dest}までVIPのお客様をお願いできますか？',
    },
    {
      ko: '{dest}행 VIP 전용편이에요. 귀한 손님들이세요.',
      en: 'This one takes VIP guests to {dest}. They expect the best.',
      ja: '{dest}行きのVIP便です。大切なお客様です。',
    },
    {
      ko: '{dest}행 VIP 의뢰가 들어왔어요. 맡아 주시겠어요?',
      en: 'A VIP request for {dest} has come in. Will you take it?',
      ja: '{dest}行きのVIP依頼が入りました。いかがでしょうか？',
    },
    {
      ko: 'VIP 손님을 {dest}까지 편안히 모시는 일이에요. 내용을 살펴봐 주세요.',
      en: 'The job is to fly VIP guests to {dest} in comfort. Please look at the details.',
      ja: 'VIPのお客様を{dest}まで快適にお送りするお仕事です。詳細をご確認ください。',
    },
  ],
  MEDEVAC: [
    {
      ko: '기장님, {dest}까지 환자 이송 부탁드려요. 급합니다.',
      en: 'Captain, a patient needs to get to {dest}. Can you go?',
      ja: '機長、{dest}まで患者さんの搬送をお願いします。急ぎです。',
    },
    {
      ko: '{dest}행 환자 이송편이에요. 부드러운 비행이 중요해요.',
      en: 'This one takes a patient to {dest}. Keep it smooth.',
      ja: '{dest}行きの患者搬送便です。揺れの少ない飛行が大切です。',
    },
    {
      ko: '{dest}행 환자 이송 의뢰가 들어왔어요. 맡아 주시겠어요?',
      en: 'A patient transfer to {dest} has come in. Will you take it?',
      ja: '{dest}行きの患者搬送依頼が入りました。いかがでしょうか？',
    },
    {
      ko: '환자를 {dest}까지 흔들림 없이 모시는 일이에요. 내용을 살펴봐 주세요.',
      en: 'The job is to fly a patient to {dest}, gently. Please look at the details.',
      ja: '患者さんを{dest}まで静かにお運びするお仕事です。詳細をご確認ください。',
    },
  ],
  Smuggling: [
    {
      ko: '기장님, {dest}까지 조용히 다녀올 일이 있어요. 밀수예요.',
      en: "Captain, there's a quiet run to {dest}. It's smuggling, to be plain.",
      ja: '機長、{dest}まで内密の仕事があります。密輸です。',
    },
    {
      ko: '{dest}행 밀수 건이에요. 판단은 기장님께 맡길게요.',
      en: "This is contraband for {dest}. It's your call.",
      ja: '{dest}行きの密輸です。判断は機長にお任せします。',
    },
    {
      ko: '{dest}행 밀수 의뢰가 들어왔어요. 맡으실지는 기장님이 정하세요.',
      en: 'A smuggling request for {dest} has come in. Will you take it?',
      ja: '{dest}行きの密輸依頼が入りました。お受けになりますか？',
    },
    {
      ko: '물건을 {dest}까지 몰래 옮기는 일이에요. 내용을 보고 결정해 주세요.',
      en: 'The job is to slip some goods into {dest}. Look at the details and decide.',
      ja: '荷物を{dest}までこっそり運びます。詳細を見てお決めください。',
    },
  ],
};

/** The dispatcher's lines for the mission types that `briefingLinesByMissionType` leaves out. */
export const defaultBriefingLines: Lines = [
  {
    ko: '기장님, {dest}까지 {type} 부탁드려도 될까요?',
    en: 'Captain, could you take on a {type} to {dest}?',
    ja: '機長、{dest}までの{type}をお願いできますか？',
  },
  {
    ko: '{dest}행 {type} 건이에요.',
    en: 'This is a {type} to {dest}.',
    ja: '{dest}行きの{type}です。',
  },
  {
    ko: '{dest}행 {type} 의뢰가 들어왔어요. 맡아 주시겠어요?',
    en: 'A request for a {type} to {dest} has come in. Will you take it?',
    ja: '{dest}行きの{type}の依頼が入りました。いかがでしょうか？',
  },
  {
    ko: '{dest}까지 가는 {type} 일이에요. 내용을 살펴봐 주세요.',
    en: 'The job is a {type} to {dest}. Please look at the details.',
    ja: '{dest}までの{type}のお仕事です。詳細をご確認ください。',
  },
];

export const otherTypes: Readonly<Partial<Record<MissionType, TranslatedText>>> = {
  Charter: { ko: '전세 비행', en: 'charter flight', ja: 'チャーター便' },
  Training: { ko: '훈련 비행', en: 'training flight', ja: '訓練飛行' },
  Survey: { ko: '조사 비행', en: 'survey flight', ja: '調査飛行' },
  Ferry: { ko: '기체 운송', en: 'ferry flight', ja: '機体輸送' },
};
