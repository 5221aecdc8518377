/**
 * Holds everything that the guide of a new company says, in each language. The names of buttons are taken from the texts of the
 * screens.
 */
import type { Language } from '../../rules/records/columnTypes.ts';
import { getLang } from '../texts/language.ts';
import { texts } from '../texts/texts.ts';

export interface TutorialStep {
  readonly step: number;
  readonly kind: 'intro' | 'task' | 'outro';
  readonly dialogue: string;
  /** The task in a few words. */
  readonly checklist?: string;
  /** Hints that the guide gives after `dialogue`, one at a time. */
  readonly guide?: readonly string[];
  /** What the guide says once the task is done, one text at a time. */
  readonly notice?: readonly string[];
}

type Said = TutorialStep & { readonly kind: 'intro' | 'outro' };
type Task = TutorialStep & { readonly kind: 'task'; readonly checklist: string };
type Guided = Task & { readonly guide: readonly [string] };
type Noticed<Lines> = Task & { readonly notice: Lines };

/** Makes the compiler check that the tutorial has the same steps in every language. */
type TutorialSteps = readonly [
  Said,
  Task,
  Task,
  Task,
  Noticed<readonly [string, string]>,
  Guided,
  Noticed<readonly [string]>,
  Task,
  Task,
  Said,
];

/** The step that is stored when the tutorial is over. The last real step is 9. */
export const TUTORIAL_DONE_STEP = 10;

const namesIn = (language: Language) => ({
  company: texts.nav_company[language],
  contracts: texts.nav_mission[language],
  aircraft: texts.nav_hangar[language],
  market: texts.nav_market[language],
  accept: texts.mds_accept[language],
  assignments: texts.cp_assign_btn[language],
  flightCrew: texts.cp_tab_crew[language],
  hubStaff: texts.cp_tab_hub[language],
  recruitment: texts.cp_recruit_label[language],
  loans: texts.cp_loan_nav[language],
  moveHub: texts.cp_hub_transfer_btn[language],
  operations: texts.cp_role_hr[language],
  authorize: texts.hgr_dispatch_btn[language],
});

const ko = namesIn('ko');
const en = namesIn('en');
const ja = namesIn('ja');

const TUTORIAL_STEPS_KO: TutorialSteps = [
  {
    step: 0,
    kind: 'intro',
    dialogue: '대표님, 어서 오세요!\n운영팀 유이예요. 회사가 자리 잡을 때까지 제가 곁에서 도와드릴게요.',
  },
  {
    step: 1,
    kind: 'task',
    checklist: '내가 조종할 기체 정하기',
    dialogue: `첫 기체가 대표님을 기다리고 있어요.\n${ko.company} → ${ko.assignments}에서 기장석에 직접 앉아 보세요.`,
  },
  {
    step: 2,
    kind: 'task',
    checklist: '첫 의뢰 수락하기',
    dialogue: `이제 돈을 벌어 볼까요?\n${ko.contracts}에서 마음에 드는 비행을 골라 '${ko.accept}'을 눌러 주세요.`,
  },
  {
    step: 3,
    kind: 'task',
    checklist: '첫 의뢰 완료하기',
    dialogue: `의뢰를 수락하셨다면, 시뮬레이터를 켜고 출발 공항에서 목적지까지 날아가세요.\n도착해서 멈춘 뒤 ${ko.contracts}에서 완료를 보고하면 보상이 들어와요.`,
  },
  {
    step: 4,
    kind: 'task',
    checklist: '기체 한 대 더 들이기',
    dialogue: `첫 비행, 수고하셨어요!\n한 대로는 대표님이 비행하실 때만 돈을 벌어요. ${ko.market}에서 한 대 더 골라 보세요.\n허브가 소형 공항이 아니면 기체가 늘 때마다 주간 임대료도 올라요. 좌석이 많은 기체일수록 오른 임대료를 금방 벌어들여요.`,
    notice: [
      `자금이 부족할 땐 ${ko.company} → ${ko.loans}에서 빌릴 수 있어요. 이자는 매주 나가요.\n허브가 소형 공항이 아니라면, 소형 공항에 가서 ${ko.company} → ${ko.moveHub}을 누르세요. 첫 사무실 임대료가 없어지고 환급금도 받아요.`,
      `다른 공항에서 산 기체는 허브까지 날아오는 데 시간이 걸려요.\n어디쯤인지는 ${ko.aircraft} 화면에서 볼 수 있어요.`,
    ],
  },
  {
    step: 5,
    kind: 'task',
    checklist: '조종사 모집하기',
    dialogue:
      '대표님이 모든 기체를 혼자 조종하실 수는 없어요.\n다른 기체를 맡을 조종사가 필요해요.\n급여는 매주 나가요.\n한 명 모집할 때마다 1마일(금화)과 주급의 20%가 들어요. 허브 직원 몫은 남겨 두세요.',
    guide: [
      `${ko.company} → ${ko.recruitment}에서 시작하세요.\n지원서는 제가 읽어요. 단, ${ko.assignments} → ${ko.hubStaff}의 ${ko.operations} 자리에 제가 있어야 해요.`,
    ],
  },
  {
    step: 6,
    kind: 'task',
    checklist: '조종사에게 기체 맡기기',
    dialogue: `새 조종사에게도 기체가 필요해요.\n기체가 허브에 도착하면 ${ko.company} → ${ko.assignments} → ${ko.flightCrew}에서 기장으로 앉혀 주세요.`,
    notice: ['대표님이 비행하시는 동안, 기장들도 알아서 의뢰를 찾아 날아요.'],
  },
  {
    step: 7,
    kind: 'task',
    checklist: '기장의 기체 출항 허가하기',
    dialogue: `대표님 허락 없이는 아무도 이륙하지 않아요.\n${ko.aircraft} 화면에서 그 기체의 '${ko.authorize}'를 눌러 주세요.\n기장은 대표님이 의뢰 비행을 시작하시면 출발해요.`,
  },
  {
    step: 8,
    kind: 'task',
    checklist: '허브에 직원 배치하기',
    dialogue: `허브에도 일손이 필요해요.\n정비사나 디스패처를 모집해서 ${ko.assignments} → ${ko.hubStaff}에 자리를 마련해 주세요.\n마일이 부족하면 비행으로 모을 수 있어요. 한 시간에 1마일씩, 글로벌 계약은 빼고요.`,
  },
  {
    step: 9,
    kind: 'outro',
    dialogue: '제가 알려드릴 건 여기까지예요.\n이제 대표님께 맡길게요. 저는 늘 사무실에 있을게요!',
  },
];

const TUTORIAL_STEPS_EN: TutorialSteps = [
  {
    step: 0,
    kind: 'intro',
    dialogue: "Welcome, boss!\nI'm Yui from Operations. I'll help you until the company is on its feet.",
  },
  {
    step: 1,
    kind: 'task',
    checklist: 'Choose the aircraft you fly',
    dialogue: `Your first aircraft is waiting for you.\nOpen ${en.company} → ${en.assignments} and take the captain's seat yourself.`,
  },
  {
    step: 2,
    kind: 'task',
    checklist: 'Accept your first contract',
    dialogue: `Time to earn some money!\nOpen ${en.contracts}, pick a flight you like and press “${en.accept}”.`,
  },
  {
    step: 3,
    kind: 'task',
    checklist: 'Complete your first contract',
    dialogue: `When you have a contract, start your simulator and fly from its departure airport to the destination.\nOnce you have stopped there, submit your report under ${en.contracts} to get paid.`,
  },
  {
    step: 4,
    kind: 'task',
    checklist: 'Get another aircraft',
    dialogue: `Your first flight is done!\nA single aircraft earns only while you fly it. Choose another one in the ${en.market}.\nUnless your hub is a small airport, each aircraft raises your weekly rent. One with more seats earns it back sooner.`,
    notice: [
      `When cash runs short, you can borrow under ${en.company} → ${en.loans}. Interest is due every week.\nIf your hub is a larger airport, go to a small one and choose ${en.company} → ${en.moveHub}. Your first office is rent-free there, and you get money back for moving.`,
      `An aircraft bought at another airport needs time to reach your hub.\nThe ${en.aircraft} screen shows where it is.`,
    ],
  },
  {
    step: 5,
    kind: 'task',
    checklist: 'Recruit a pilot',
    dialogue:
      "You can't fly all your aircraft yourself.\nThe others need a pilot of their own, who is paid every week.\nRecruiting someone costs a mile (a gold coin) and a fifth of the weekly pay. Keep some miles for your hub's staff.",
    guide: [
      `Start under ${en.company} → ${en.recruitment}.\nI'll read the applications, as long as I hold the ${en.operations} seat under ${en.assignments} → ${en.hubStaff}.`,
    ],
  },
  {
    step: 6,
    kind: 'task',
    checklist: 'Give a pilot an aircraft',
    dialogue: `A pilot needs an aircraft, too.\nOnce it has arrived at the hub, choose its captain under ${en.company} → ${en.assignments} → ${en.flightCrew}.`,
    notice: ['While you are in the air, your captains find contracts of their own and fly them.'],
  },
  {
    step: 7,
    kind: 'task',
    checklist: "Authorize a captain's dispatch",
    dialogue: `Nobody takes off without your say-so.\nOpen ${en.aircraft} and press “${en.authorize}” on your captain's aircraft.\nThe crew leaves once you are on a flight of your own.`,
  },
  {
    step: 8,
    kind: 'task',
    checklist: 'Staff your hub',
    dialogue: `Your hub could use a hand.\nRecruit a mechanic or a dispatcher, and find them a seat under ${en.assignments} → ${en.hubStaff}.\nOut of miles? Every hour you fly earns you one, except on global contracts.`,
  },
  {
    step: 9,
    kind: 'outro',
    dialogue: "That's all I can teach you.\nThe company is yours now, boss. You'll always find me at the office!",
  },
];

const TUTORIAL_STEPS_JA: TutorialSteps = [
  {
    step: 0,
    kind: 'intro',
    dialogue: '社長、ようこそ！\n運営チームのユイです。会社が軌道に乗るまで、私がお手伝いしますね。',
  },
  {
    step: 1,
    kind: 'task',
    checklist: '自分が操縦する機体を決める',
    dialogue: `最初の機体が社長を待っていますよ。\n「${ja.company}」→「${ja.assignments}」で、ご自身が機長席に座ってください。`,
  },
  {
    step: 2,
    kind: 'task',
    checklist: '最初の依頼を受注する',
    dialogue: `さっそく稼ぎましょう！\n「${ja.contracts}」で気に入ったフライトを選んで、\n「${ja.accept}」を押してください。`,
  },
  {
    step: 3,
    kind: 'task',
    checklist: '最初の依頼を完了する',
    dialogue: `依頼を受注したら、シミュレーターを起動して、出発空港から目的地まで飛んでください。\n到着して停止したら、「${ja.contracts}」で完了を報告すると報酬が入ります。`,
  },
  {
    step: 4,
    kind: 'task',
    checklist: '機体をもう1機そろえる',
    dialogue: `初フライト、お疲れさまでした！\n1機だけでは、社長が飛ぶ間しか稼げません。\n「${ja.market}」でもう1機選びましょう。\nハブが小型空港でなければ、1機増えるごとに週の賃料も上がります。座席の多い機体ほど早く取り戻せますよ。`,
    notice: [
      `資金が足りないときは、「${ja.company}」→「${ja.loans}」で借りられます。利息は毎週かかりますよ。\nハブが小型空港でなければ、小型空港へ行って「${ja.company}」→「${ja.moveHub}」。最初のオフィスは賃料なし、返金もあります。`,
      `ほかの空港で買った機体は、ハブに届くまで時間がかかります。\n今どこにいるかは「${ja.aircraft}」の画面で分かります。`,
    ],
  },
  {
    step: 5,
    kind: 'task',
    checklist: '操縦士を募集する',
    dialogue:
      '社長お一人で全部の機体は飛ばせません。\nほかの機体を任せる操縦士が必要です。\n給与は毎週かかりますよ。\n募集には、1人につき金貨1枚（1マイル）と週給の2割がかかります。ハブのスタッフの分は残しておいてくださいね。',
    guide: [
      `「${ja.company}」→「${ja.recruitment}」から始めてください。\n応募書類は私が読みます。ただし「${ja.assignments}」→「${ja.hubStaff}」の${ja.operations}の席に私がいるときだけです。`,
    ],
  },
  {
    step: 6,
    kind: 'task',
    checklist: '操縦士に機体を任せる',
    dialogue: `新しい操縦士にも機体が必要です。\n機体がハブに着いたら、「${ja.company}」→「${ja.assignments}」→「${ja.flightCrew}」で機長に選んであげてください。`,
    notice: ['社長が飛んでいる間は、機長たちも自分で依頼を見つけて飛びますよ。'],
  },
  {
    step: 7,
    kind: 'task',
    checklist: '機長の機体に出発を承認する',
    dialogue: `社長の許可なしには、誰も離陸しません。\n「${ja.aircraft}」の画面で、その機体の「${ja.authorize}」を押してください。\n社長が依頼で飛び始めると、機長も出発します。`,
  },
  {
    step: 8,
    kind: 'task',
    checklist: 'ハブにスタッフを配置する',
    dialogue: `ハブにも人手が必要です。\n整備士かディスパッチャーを募集して、「${ja.assignments}」→「${ja.hubStaff}」で席を用意してください。\nマイルは1時間飛ぶごとに1つもらえますよ。グローバル契約は対象外です。`,
  },
  {
    step: 9,
    kind: 'outro',
    dialogue: '私がお教えできるのはここまでです。\nこれからは社長にお任せします。私はいつもオフィスにいますね！',
  },
];

const STEPS_BY_LANG: Readonly<Record<Language, TutorialSteps>> = {
  ko: TUTORIAL_STEPS_KO,
  en: TUTORIAL_STEPS_EN,
  ja: TUTORIAL_STEPS_JA,
};

export const getTutorialStepDef = (step: number): TutorialStep | undefined =>
  STEPS_BY_LANG[getLang()].find((each) => each.step === step);
