/**
 * Invents the customer of a contract, and the passengers or goods to be flown. Groups, goods and purposes have Korean names,
 * which the game translates by their ids. The customer's name is stored in all three languages.
 */
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';

type Client = readonly [ko: string, en: string, ja: string];

interface PassengerStory {
  readonly template: string;
  readonly missionType: 'PAX' | 'VIP' | 'Charter';
  /** Whether the story also suits more than `LARGEST_TEAM` passengers. */
  readonly ofCrowds?: true;
  readonly groups: readonly (readonly [id: string, name: string])[];
  readonly clients: readonly Client[];
}

interface CargoStory {
  readonly template: string;
  readonly purpose: readonly [id: string, label: string];
  readonly goods: readonly (readonly [id: string, name: string, owner: Client])[];
}

const passengerStories: readonly PassengerStory[] = [
  {
    template: 'competitive-charter-airline-recovery-001',
    missionType: 'Charter',
    ofCrowds: true,
    groups: [
      ['airline-recovery-group', '결항편 승객'],
      ['stranded-connection-group', '환승편을 놓친 승객'],
      ['schedule-recovery-group', '지연편 승객'],
    ],
    clients: [
      ['메리디안 항공 운항통제실', 'Meridian Air Operations', 'メリディアン航空運航管理室'],
      ['코럴 링크 항공', 'Coral Link Airways', 'コーラルリンク航空'],
    ],
  },
  {
    template: 'competitive-charter-tour-group-001',
    missionType: 'Charter',
    ofCrowds: true,
    groups: [
      ['tour-group', '단체 여행객'],
      ['regional-cultural-tour', '문화 탐방단'],
      ['incentive-travel-group', '포상 휴가단'],
    ],
    clients: [
      ['하늘길 여행사', 'Skypath Travel', 'スカイパス・トラベル'],
      ['아주르 투어', 'Azure Tours', 'アジュール・ツアーズ'],
    ],
  },
  {
    template: 'competitive-charter-corporate-team-001',
    missionType: 'Charter',
    groups: [
      ['corporate-project-team', '기업 프로젝트팀'],
      ['client-site-team', '고객사 파견팀'],
      ['regional-project-cell', '지역 프로젝트 담당팀'],
    ],
    clients: [
      ['레드브리지 건설', 'Redbridge Construction', 'レッドブリッジ建設'],
      ['노스필드 컨설팅', 'Northfield Consulting', 'ノースフィールド・コンサルティング'],
    ],
  },
  {
    template: 'competitive-charter-sports-team-001',
    missionType: 'Charter',
    groups: [
      ['sports-team', '프로 스포츠 선수단'],
      ['regional-league-team', '지역 리그 선수단'],
      ['tournament-support-squad', '대회 지원단'],
    ],
    clients: [
      ['하버 시티 스포츠 클럽', 'Harbour City Sports Club', 'ハーバーシティ・スポーツクラブ'],
      ['대륙간 리그 사무국', 'Intercontinental League Office', '大陸間リーグ事務局'],
    ],
  },
  {
    template: 'competitive-charter-entertainment-tour-001',
    missionType: 'Charter',
    groups: [
      ['performance-tour-team', '순회 공연단'],
      ['concert-production-team', '콘서트 제작진'],
      ['festival-cast-team', '축제 출연진'],
    ],
    clients: [
      ['라임라이트 공연기획', 'Limelight Productions', 'ライムライト・プロダクション'],
      ['문 리버 페스티벌', 'Moon River Festival', 'ムーンリバー・フェスティバル'],
    ],
  },
  {
    template: 'competitive-charter-government-team-001',
    missionType: 'Charter',
    groups: [
      ['government-working-team', '정부 실무팀'],
      ['government-delegation', '정부 대표단'],
    ],
    clients: [
      ['국제협력청', 'Agency for International Cooperation', '国際協力庁'],
      ['교통부', 'Ministry of Transport', '運輸省'],
    ],
  },
  {
    template: 'competitive-vip-government-official-001',
    missionType: 'VIP',
    groups: [['government-delegation', '정부 대표단']],
    clients: [
      ['외교부 의전실', 'Foreign Ministry Protocol Office', '外務省儀典室'],
      ['총리실', "Prime Minister's Office", '首相官邸'],
    ],
  },
  {
    template: 'competitive-vip-military-command-001',
    missionType: 'VIP',
    groups: [['command-staff', '지휘부 참모진']],
    clients: [['합동참모본부', 'Joint Staff Headquarters', '統合参謀本部']],
  },
  {
    template: 'competitive-vip-executive-001',
    missionType: 'VIP',
    groups: [
      ['corporate-executive-party', '기업 임원진'],
      ['board-delegation', '이사회 대표단'],
      ['project-executive-party', '프로젝트 총괄 임원진'],
    ],
    clients: [
      ['오로라 캐피털', 'Aurora Capital', 'オーロラ・キャピタル'],
      ['그랜드리지 홀딩스', 'Grandridge Holdings', 'グランドリッジ・ホールディングス'],
    ],
  },
  {
    template: 'competitive-vip-family-office-001',
    missionType: 'VIP',
    groups: [
      ['family-party', '가족 일행'],
      ['family-business-party', '가족 기업 일행'],
      ['private-client-party', '개인 고객 일행'],
    ],
    clients: [['실버펀 패밀리 오피스', 'Silverfern Family Office', 'シルバーファーン・ファミリーオフィス']],
  },
  {
    template: 'competitive-vip-entertainment-001',
    missionType: 'VIP',
    groups: [
      ['celebrity-party', '유명 인사 일행'],
      ['artist-production-party', '아티스트 제작진'],
      ['media-talent-party', '방송 출연진'],
    ],
    clients: [['스타라이트 매니지먼트', 'Starlight Management', 'スターライト・マネジメント']],
  },
  {
    template: 'competitive-vip-sports-star-001',
    missionType: 'VIP',
    groups: [
      ['sports-star-party', '주전 선수 일행'],
      ['championship-athlete-party', '챔피언 선수 일행'],
      ['motorsport-driver-party', '모터스포츠 드라이버 일행'],
    ],
    clients: [['피너클 스포츠 에이전시', 'Pinnacle Sports Agency', 'ピナクル・スポーツエージェンシー']],
  },
  {
    template: 'competitive-pax-technical-team-001',
    missionType: 'PAX',
    groups: [
      ['field-engineers', '현장 기술진'],
      ['mobile-maintenance-team', '출장 정비팀'],
      ['systems-commissioning-team', '시스템 시운전팀'],
    ],
    clients: [
      ['테라그리드 서비스', 'TerraGrid Services', 'テラグリッド・サービス'],
      ['블루웨이브 항공정비', 'Bluewave Aircraft Maintenance', 'ブルーウェーブ航空整備部門'],
    ],
  },
  {
    template: 'competitive-pax-inspection-team-001',
    missionType: 'PAX',
    groups: [
      ['inspection-team', '점검팀'],
      ['regional-audit-team', '지역 감사팀'],
      ['factory-acceptance-team', '공장 검수팀'],
    ],
    clients: [['유니버설 안전인증원', 'Universal Safety Institute', 'ユニバーサル安全認証機構']],
  },
  {
    template: 'competitive-pax-medical-team-001',
    missionType: 'PAX',
    groups: [
      ['medical-response-team', '의료 대응팀'],
      ['regional-clinical-team', '지역 진료팀'],
      ['specialist-response-unit', '전문의 파견팀'],
    ],
    clients: [['메드링크 리스폰스', 'Medlink Response', 'メドリンク・レスポンス']],
  },
  {
    template: 'competitive-pax-research-team-001',
    missionType: 'PAX',
    groups: [
      ['research-team', '연구팀'],
      ['field-survey-team', '현장 조사팀'],
      ['laboratory-transfer-team', '연구소 이전팀'],
    ],
    clients: [
      ['오션라인 연구소', 'Oceanline Institute', 'オーシャンライン研究所'],
      ['메디젠 랩스', 'Medigen Labs', 'メディジェン・ラボ'],
    ],
  },
  {
    template: 'competitive-pax-regional-business-001',
    missionType: 'PAX',
    ofCrowds: true,
    groups: [
      ['regional-business-team', '지역 사업팀'],
      ['branch-office-team', '지점 직원단'],
      ['regional-sales-team', '지역 영업팀'],
    ],
    clients: [
      ['퍼시픽 리테일 그룹', 'Pacific Retail Group', 'パシフィック・リテール・グループ'],
      ['벨로 금융', 'Velo Finance', 'ヴェロ・ファイナンス'],
    ],
  },
];

const aeroforge: Client = ['에어로포지 인더스트리', 'Aeroforge Industries', 'エアロフォージ・インダストリーズ'];
const vertex: Client = ['버텍스 테크', 'Vertex Tech', 'バーテックス・テック'];
const pacific: Client = ['퍼시픽 프리시전 웍스', 'Pacific Precision Works', 'パシフィック・プレシジョン・ワークス'];
const novamotion: Client = ['노바모션 오토모티브', 'Novamotion Automotive', 'ノヴァモーション・オートモーティブ'];
const hansung: Client = ['한성산업시스템', 'Hansung Industrial Systems', 'ハンソン・インダストリアル・システムズ'];

const cargoStories: readonly CargoStory[] = [
  {
    template: 'competitive-cargo-logistics-client-001',
    purpose: ['logistics-client-cargo', '계약 화물 운송'],
    goods: [
      ['regional-contract-freight', '지역 일반 화물', ['지역 화주', 'Regional Shipper', '地域荷主']],
      [
        'gallery-exhibition-cargo',
        '전시·행사 물품',
        ['국제 전시 주최사', 'International Exhibition Organizer', '国際展示会主催者'],
      ],
    ],
  },
  {
    template: 'competitive-cargo-manufacturer-export-001',
    purpose: ['manufacturer-export', '제조업 긴급 수출 운송'],
    goods: [
      ['precision-export-components', '정밀 기계 부품', pacific],
      ['automotive-export-components', '자동차 수출 부품', novamotion],
      ['electronics-export-components', '고부가가치 전자 부품', vertex],
    ],
  },
  {
    template: 'competitive-cargo-manufacturer-import-001',
    purpose: ['manufacturer-import', '제조업 긴급 반입 운송'],
    goods: [
      ['factory-raw-materials', '생산용 원자재', hansung],
      ['production-line-equipment', '생산 설비와 공구', novamotion],
      ['vertex-semiconductor-tools', '반도체 제조 장비', vertex],
    ],
  },
  {
    template: 'competitive-cargo-aog-parts-001',
    purpose: ['aog-recovery', 'AOG 복구 부품 긴급 운송'],
    goods: [
      ['aog-spares-aeroforge', '항공기 긴급 부품', aeroforge],
      [
        'aog-avionics-module',
        '교체용 항공전자 모듈',
        ['노스스타 항공정비', 'Northstar Aircraft Maintenance', 'ノーススター航空整備部門'],
      ],
    ],
  },
  {
    template: 'competitive-cargo-defense-resupply-001',
    purpose: ['defense-resupply', '군용 장비와 긴급 보급품'],
    goods: [['military-logistics', '군용 장비와 보급품', ['국방군수사령부', 'Defense Logistics Command', '国防兵站司令部']]],
  },
  {
    template: 'competitive-cargo-medical-supply-001',
    purpose: ['medical-supply', '의료·의약품 긴급 보급'],
    goods: [
      ['vaccine-cold-chain', '저온 보관 백신', ['노바케어 바이오로직스', 'Novacare Biologics', 'ノヴァケア・バイオロジクス']],
      ['blood-sample-shipment', '혈액 검체', ['지역 의료망', 'Regional Care Network', 'リージョナル・ケア・ネットワーク']],
      ['helix-medical-samples', '의료·의약품 샘플', ['헬릭스 파마', 'Helix Pharma', 'ヘリックス・ファーマ']],
    ],
  },
  {
    template: 'competitive-cargo-industrial-recovery-001',
    purpose: ['industrial-recovery', '현장 설비 복구 긴급 운송'],
    goods: [
      ['factory-line-recovery-parts', '생산 라인 복구 부품', hansung],
      ['volt-energy-equipment', '발전 설비', ['볼트 그리드 에너지', 'Volt Grid Energy', 'ボルト・グリッド・エナジー']],
      ['emergency-telecom-equipment', '산업용 통신 장비', ['퀀텀 시스템즈', 'Quantum Systems', 'クオンタム・システムズ']],
    ],
  },
];

type Load = Pick<CompetitiveContract, 'mission_type' | 'required_pax' | 'required_cargo_kg'>;
type Told = Pick<CompetitiveContract, 'template_id' | 'generation_vars_json'>;

const LARGEST_TEAM = 40;

const clientNames = ([ko, en, ja]: Client) => ({ issuer_name: ko, issuer_name_en: en, issuer_name_ja: ja });

/**
 * Invents a contract's story. The load is copied into `template_variables`, because the page looks for it only there when it
 * writes the story's text.
 */
export const inventContractStory = (
  { mission_type, required_pax, required_cargo_kg }: Load,
  pick: <Value>(values: readonly Value[]) => Value,
): Told => {
  if (mission_type === 'Cargo') {
    const { template, purpose, goods } = pick(cargoStories);
    const [cargo_id, cargo_type, owner] = pick(goods);
    const [purpose_id, purpose_label] = purpose;
    const what = { cargo_id, cargo_type, cargo_owner_name: owner[0], purpose_id, purpose_label, required_cargo_kg };
    return told(template, { ...clientNames(owner), ...what });
  }
  const isCrowd = (required_pax ?? 0) > LARGEST_TEAM;
  const fitting = passengerStories.filter(({ missionType, ofCrowds }) => missionType === mission_type && (ofCrowds || !isCrowd));
  const { template, groups, clients } = pick(fitting);
  const [subject_id, subject_name] = pick(groups);
  return told(template, { ...clientNames(pick(clients)), subject_id, subject_name, required_pax });
};

const told = (template_id: string, template_variables: object): Told => ({
  template_id,
  generation_vars_json: JSON.stringify({ template_variables }),
});
