/** English and Japanese names of the goods and passengers in contracts, in case the server sends only the Korean names. */

/** A name in the languages of the interface other than Korean. */
type ForeignName = Readonly<{ en: string; ja: string }>;

interface CargoNames {
  readonly type: ForeignName;
  readonly owner: ForeignName;
}

export const COMPETITIVE_CARGO_NAMES: Readonly<Record<string, CargoNames>> = {
  'aog-spares-aeroforge': {
    type: { en: 'urgent aircraft parts', ja: '航空機用緊急部品' },
    owner: { en: 'Aeroforge Industries', ja: 'エアロフォージ・インダストリーズ' },
  },
  'military-logistics': {
    type: { en: 'military equipment and supplies', ja: '軍用機材・補給物資' },
    owner: { en: 'Defense Logistics Command', ja: '国防兵站司令部' },
  },
  'helix-medical-samples': {
    type: { en: 'medical and pharmaceutical samples', ja: '医療・医薬品サンプル' },
    owner: { en: 'Helix Pharma', ja: 'ヘリックス・ファーマ' },
  },
  'vertex-semiconductor-tools': {
    type: { en: 'semiconductor manufacturing equipment', ja: '半導体製造装置' },
    owner: { en: 'Vertex Tech', ja: 'バーテックス・テック' },
  },
  'volt-energy-equipment': {
    type: { en: 'power generation equipment', ja: '発電設備' },
    owner: { en: 'Volt Grid Energy', ja: 'ボルト・グリッド・エナジー' },
  },
  'auto-components': {
    type: { en: 'urgent automotive production parts', ja: '自動車生産ライン用緊急部品' },
    owner: { en: 'Mobility Manufacturing Partner', ja: 'モビリティ製造協力会社' },
  },
  'manufacturer-export-goods': {
    type: { en: 'manufactured export cargo', ja: '製造業向け輸出貨物' },
    owner: { en: 'Aeroforge Industries', ja: 'エアロフォージ・インダストリーズ' },
  },
  'regional-contract-freight': {
    type: { en: 'regional general freight', ja: '地域向け一般貨物' },
    owner: { en: 'Regional Shipper', ja: '地域荷主' },
  },
  'priority-small-freight': {
    type: { en: 'premium small freight', ja: '優先扱いの小口貨物' },
    owner: { en: 'Priority Freight Client', ja: 'プライオリティ・フレイトの顧客' },
  },
  'gallery-exhibition-cargo': {
    type: { en: 'exhibition and event supplies', ja: '展示品・イベント用品' },
    owner: { en: 'International Exhibition Organizer', ja: '国際展示会主催者' },
  },
  'urgent-contract-documents': {
    type: { en: 'urgent contracts and confidential documents', ja: '緊急契約書類・機密文書' },
    owner: { en: 'Corporate Legal Representative', ja: '企業法務代理人' },
  },
  'precision-export-components': {
    type: { en: 'precision mechanical parts', ja: '精密機械部品' },
    owner: { en: 'Pacific Precision Works', ja: 'パシフィック・プレシジョン・ワークス' },
  },
  'automotive-export-components': {
    type: { en: 'automotive export parts', ja: '自動車輸出部品' },
    owner: { en: 'Novamotion Automotive', ja: 'ノヴァモーション・オートモーティブ' },
  },
  'electronics-export-components': {
    type: { en: 'high-value electronic components', ja: '高付加価値電子部品' },
    owner: { en: 'Vertex Tech', ja: 'バーテックス・テック' },
  },
  'factory-raw-materials': {
    type: { en: 'urgent production materials', ja: '生産用原材料' },
    owner: { en: 'Hansung Industrial Systems', ja: 'ハンソン・インダストリアル・システムズ' },
  },
  'production-line-equipment': {
    type: { en: 'production equipment and tooling', ja: '生産設備・治工具' },
    owner: { en: 'Novamotion Automotive', ja: 'ノヴァモーション・オートモーティブ' },
  },
  'inspection-calibration-equipment': {
    type: { en: 'precision inspection equipment', ja: '精密検査装置' },
    owner: { en: 'Pacific Precision Works', ja: 'パシフィック・プレシジョン・ワークス' },
  },
  'replacement-machine-parts': {
    type: { en: 'replacement production equipment parts', ja: '生産設備の交換部品' },
    owner: { en: 'Hansung Industrial Systems', ja: 'ハンソン・インダストリアル・システムズ' },
  },
  'aog-avionics-module': {
    type: { en: 'replacement avionics module', ja: '交換用航空電子モジュール' },
    owner: { en: 'Northstar Aircraft Maintenance', ja: 'ノーススター航空整備部門' },
  },
  'aog-landing-gear-component': {
    type: { en: 'urgent landing gear parts', ja: '着陸装置用緊急部品' },
    owner: { en: 'Bluewave Aircraft Maintenance', ja: 'ブルーウェーブ航空整備部門' },
  },
  'aog-engine-control-unit': {
    type: { en: 'engine control unit', ja: 'エンジン制御ユニット' },
    owner: { en: 'Regional Connect Aircraft Maintenance', ja: 'リージョナル・コネクト航空整備部門' },
  },
  'blood-sample-shipment': {
    type: { en: 'blood samples', ja: '血液検体' },
    owner: { en: 'Regional Care Network', ja: 'リージョナル・ケア・ネットワーク' },
  },
  'vaccine-cold-chain': {
    type: { en: 'temperature-controlled vaccines', ja: '温度管理が必要なワクチン' },
    owner: { en: 'Novacare Biologics', ja: 'ノヴァケア・バイオロジクス' },
  },
  'diagnostic-equipment': {
    type: { en: 'medical diagnostic equipment', ja: '医療診断機器' },
    owner: { en: 'Medlink Response', ja: 'メドリンク・レスポンス' },
  },
  'biological-research-samples': {
    type: { en: 'temperature-sensitive biological samples', ja: '温度に敏感なバイオ研究試料' },
    owner: { en: 'Medigen Labs', ja: 'メディジェン・ラボ' },
  },
  'power-plant-control-module': {
    type: { en: 'power plant control modules', ja: '発電所制御システムモジュール' },
    owner: { en: 'Solaris Power Systems', ja: 'ソラリス・パワー・システムズ' },
  },
  'factory-line-recovery-parts': {
    type: { en: 'urgent production line repair parts', ja: '生産ライン復旧用緊急部品' },
    owner: { en: 'Hansung Industrial Systems', ja: 'ハンソン・インダストリアル・システムズ' },
  },
  'emergency-telecom-equipment': {
    type: { en: 'industrial telecommunications equipment', ja: '産業用通信機器' },
    owner: { en: 'Quantum Systems', ja: 'クオンタム・システムズ' },
  },
  'industrial-repair-kit': {
    type: { en: 'urgent equipment repair kits', ja: '緊急設備修理キット' },
    owner: { en: 'TerraGrid Services', ja: 'テラグリッド・サービス' },
  },
};

export const COMPETITIVE_CARGO_PURPOSES: Readonly<Record<string, ForeignName>> = {
  'logistics-client-cargo': { en: 'contract cargo transport', ja: '契約貨物輸送' },
  'manufacturer-export': { en: 'urgent manufactured exports', ja: '製造業向け緊急輸出輸送' },
  'manufacturer-import': { en: 'urgent manufacturing imports', ja: '製造業向け緊急搬入輸送' },
  'aog-recovery': { en: 'urgent AOG recovery parts transport', ja: 'AOG復旧用部品の緊急輸送' },
  'defense-resupply': { en: 'military equipment and urgent resupply', ja: '軍用機材・緊急補給' },
  'medical-supply': { en: 'urgent medical and pharmaceutical supply', ja: '医療・医薬品の緊急補給' },
  'industrial-recovery': { en: 'urgent site equipment recovery', ja: '現地設備復旧のための緊急輸送' },
  'priority-logistics-cargo': { en: 'priority contract cargo transport', ja: '優先扱いの契約貨物輸送' },
  'manufacturer-export-deadline': { en: 'export parts for a delivery deadline', ja: '納期に合わせた輸出部品輸送' },
  'manufacturer-import-line-restart': { en: 'materials for production line restart', ja: '生産ライン再稼働用資材の搬入' },
  'aog-component-dispatch': { en: 'urgent AOG replacement parts dispatch', ja: 'AOG交換部品の緊急発送' },
  'medical-cold-chain': { en: 'urgent medical cold-chain transport', ja: '医療用コールドチェーンの緊急輸送' },
  'industrial-contingency': { en: 'emergency industrial recovery supplies', ja: '産業施設の緊急復旧資材輸送' },
};

/** The names of passenger groups, for contracts for which the server sends no translated name. */
export const LEGACY_PASSENGER_SUBJECT_NAMES: Readonly<Record<string, ForeignName>> = {
  'government-delegation': { en: 'Government Delegation', ja: '政府代表団' },
  'command-staff': { en: 'Command Staff', ja: '司令部の幕僚' },
  'field-engineers': { en: 'Field Engineers', ja: '現場技術者' },
  'family-party': { en: 'Family Party', ja: 'ご家族の一行' },
  'celebrity-party': { en: 'Celebrity and Entourage', ja: '著名人とその随行員' },
  'sports-team': { en: 'Sports Team', ja: 'スポーツチーム' },
  'airline-recovery-group': { en: 'Passengers from Cancelled Flights', ja: '欠航便の乗客' },
  'tour-group': { en: 'Tour Group Passengers', ja: '旅行会社の団体ツアー客' },
  'corporate-project-team': { en: 'Corporate Project Team', ja: '企業のプロジェクトチーム' },
  'performance-tour-team': { en: 'Performance Tour Team', ja: '公演ツアーの一行' },
  'government-working-team': { en: 'Government Working Team', ja: '政府実務チーム' },
  'corporate-executive-party': { en: 'Corporate Executives', ja: '企業の役員一行' },
  'sports-star-party': { en: 'Key Athletes and Entourage', ja: '主力選手および随行員' },
  'inspection-team': { en: 'Inspection Team', ja: '検査チーム' },
  'medical-response-team': { en: 'Medical Response Team', ja: '医療対応チーム' },
  'research-team': { en: 'Research Team', ja: '研究チーム' },
  'regional-business-team': { en: 'Regional Business Team', ja: '地域事業チーム' },
  'mobile-maintenance-team': { en: 'Mobile Maintenance Team', ja: '出張整備技術チーム' },
  'systems-commissioning-team': { en: 'Systems Commissioning Team', ja: 'システム試運転チーム' },
  'family-business-party': { en: 'Family Business Party', ja: '同族企業の一行' },
  'private-client-party': { en: 'Private Client and Guests', ja: '個人のお客様とその同行者' },
  'artist-production-party': { en: 'Artist and Production Crew', ja: 'アーティストと制作スタッフ' },
  'media-talent-party': { en: 'Media Talent and Crew', ja: '出演者と撮影スタッフ' },
  'regional-league-team': { en: 'Regional League Team', ja: '地域リーグの選手団' },
  'tournament-support-squad': { en: 'Tournament Support Squad', ja: '大会サポートチーム' },
  'stranded-connection-group': { en: 'Passengers with Disrupted Connections', ja: '乗り継ぎ便の欠航で足止めされた乗客' },
  'schedule-recovery-group': { en: 'Schedule-Recovery Passengers', ja: '運航スケジュールの乱れで足止めされた乗客' },
  'regional-cultural-tour': { en: 'Cultural Tour Group', ja: '文化探訪ツアーの参加者' },
  'incentive-travel-group': { en: 'Incentive Travel Group', ja: '報奨旅行の参加者' },
  'regional-project-cell': { en: 'Regional Project Team', ja: '地域プロジェクトの担当チーム' },
  'client-site-team': { en: 'Client-Site Deployment Team', ja: '顧客先への派遣チーム' },
  'concert-production-team': { en: 'Concert Production Team', ja: 'コンサート制作チーム' },
  'festival-cast-team': { en: 'Festival Cast', ja: 'フェスティバルの出演者' },
  'board-delegation': { en: 'Board Executive Delegation', ja: '取締役会の代表団' },
  'project-executive-party': { en: 'Project Executives', ja: 'プロジェクト統括役員の一行' },
  'championship-athlete-party': { en: 'Championship Athletes and Staff', ja: '選手権大会の選手とスタッフ' },
  'motorsport-driver-party': { en: 'Racing Drivers and Staff', ja: 'レーシングドライバーとスタッフ' },
  'regional-audit-team': { en: 'Regional Audit Team', ja: '地域監査チーム' },
  'factory-acceptance-team': { en: 'Factory Acceptance Team', ja: '工場受入検査チーム' },
  'regional-clinical-team': { en: 'Regional Clinical Team', ja: '地域診療チーム' },
  'specialist-response-unit': { en: 'Specialist Response Unit', ja: '専門対応チーム' },
  'field-survey-team': { en: 'Field Survey Team', ja: '現地調査チーム' },
  'laboratory-transfer-team': { en: 'Laboratory Transfer Team', ja: '研究室の移転チーム' },
  'branch-office-team': { en: 'Branch Office Team', ja: '支社チーム' },
  'regional-sales-team': { en: 'Regional Sales Team', ja: '地域営業チーム' },
};
