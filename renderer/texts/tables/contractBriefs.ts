/** The texts that tell the story of each global contract, by the id of its template. */
import type { TextTable } from '../findText.ts';

export const contractBriefs = {
  competitive_cargo_logistics_client_001: {
    ko: '물류 고객사가 맡긴 {cargo_type} 운송 의뢰입니다.\n{dep_name}에서 {arr_name}까지 약속한 일정대로 운송해 주세요.',
    en: 'A logistics client needs a carrier for {cargo_type}.\nFly the load from {dep_name} to {arr_name} on schedule.',
    ja: '物流会社から託された{cargo_type}の輸送依頼です。\n{dep_name}から{arr_name}まで、予定どおりに輸送してください。',
  },
  competitive_cargo_manufacturer_export_001: {
    ko: '납기가 코앞으로 다가온 {cargo_type} 운송 의뢰입니다.\n{arr_city}의 고객사에 제때 도착하도록 운항해 주세요.',
    en: 'A manufacturer has promised {cargo_type} by a fixed deadline.\nGet the shipment to the customer in {arr_city} on time.',
    ja: '納期の迫った{cargo_type}の輸送依頼です。\n{arr_city}の取引先へ期日どおりに届くよう、確実に運航してください。',
  },
  competitive_cargo_manufacturer_import_001: {
    ko: '공장에서 {cargo_type} 도착을 기다리고 있습니다.\n생산 라인이 멈추지 않도록 신속하게 운송해 주세요.',
    en: 'A factory is waiting for {cargo_type}.\nDeliver the shipment quickly to keep the production line running.',
    ja: '工場が{cargo_type}の到着を待っています。\n生産ラインが止まらないよう、迅速に輸送してください。',
  },
  competitive_cargo_aog_parts_001: {
    ko: '{arr_name}에 AOG로 발이 묶인 항공기가 있습니다.\n수리에 필요한 {cargo_type} 운송을 서둘러 주세요.',
    en: 'An aircraft is stuck at {arr_name}, unable to fly (AOG).\nDeliver the {cargo_type} for its repair without delay.',
    ja: '{arr_name}で機体がAOGとなり、部品の到着を待っています。\n修理に必要な{cargo_type}を、一刻も早く届けてください。',
  },
  competitive_cargo_defense_resupply_001: {
    ko: '군에서 {purpose_label} 수송을 의뢰했습니다.\n{dep_name}에서 {arr_name}까지 {cargo_type} 운송을 맡아 주세요.',
    en: 'The armed forces have requested a flight for {purpose_label}.\nCarry the {cargo_type} securely from {dep_name} to {arr_name}.',
    ja: '軍から、{purpose_label}の依頼が入っています。\n{cargo_type}を{dep_name}から{arr_name}まで確実に輸送してください。',
  },
  competitive_cargo_medical_supply_001: {
    ko: '의료 현장에서 {cargo_type} 도착을 기다리고 있습니다.\n취급에 주의하며 {arr_name}까지 신속하게 운송해 주세요.',
    en: 'Medical staff are waiting for {cargo_type}.\nHandle the shipment with care and deliver it swiftly to {arr_name}.',
    ja: '医療現場が{cargo_type}の到着を待っています。\n取り扱いに注意し、{arr_name}まで速やかに輸送してください。',
  },
  competitive_cargo_industrial_recovery_001: {
    ko: '{arr_city}의 산업 시설이 고장으로 멈췄습니다.\n{cargo_type} 도착 즉시 복구가 시작됩니다. 서둘러 주세요.',
    en: 'A breakdown has shut down an industrial site in {arr_city}.\nRepairs can begin as soon as you deliver the {cargo_type}.',
    ja: '{arr_city}の産業施設が故障で停止しています。\n{cargo_type}が届き次第、復旧が始まります。お急ぎください。',
  },
  competitive_charter_airline_recovery_001: {
    ko: '{dep_name}에서 {subject_name} {required_pax}명이 새 항공편을 기다리고 있습니다.\n전세편으로 {arr_name}까지 안전하게 모셔 주세요.',
    en: 'Waiting for a replacement flight: {subject_name}, {required_pax} in all.\nGet their journey back on track, from {dep_name} to {arr_name}.',
    ja: '{dep_name}で、{subject_name}{required_pax}名が代わりの便を待っています。\nチャーター便で{arr_name}まで安全にお送りください。',
  },
  competitive_charter_tour_group_001: {
    ko: '{subject_name} {required_pax}명이 {arr_city} 여행을 떠납니다.\n설레는 여행의 시작을 편안한 비행으로 열어 주세요.',
    en: '{arr_city} is the next stop for the {subject_name}, a group of {required_pax}.\nStart their trip with a smooth and comfortable flight.',
    ja: '{subject_name}{required_pax}名が{arr_city}への旅に出発します。\n楽しい旅の始まりにふさわしい、快適なフライトをお願いします。',
  },
  competitive_charter_corporate_team_001: {
    ko: '프로젝트 일정에 맞춰 이동하는 {subject_name} {required_pax}명의 전세편입니다.\n{dep_name}에서 {arr_name}까지 정시에 운항해 주세요.',
    en: 'A project on a tight schedule awaits the {subject_name}, a party of {required_pax}.\nFly their charter from {dep_name} to {arr_name} on time.',
    ja: 'プロジェクトの現場へ向かう{subject_name}{required_pax}名のチャーター便です。\n{dep_name}から{arr_name}まで、定刻どおりに運航してください。',
  },
  competitive_charter_sports_team_001: {
    ko: '{subject_name} {required_pax}명이 경기를 위해 {arr_city}에 갑니다.\n최상의 컨디션으로 도착하도록 편안하게 운항해 주세요.',
    en: 'Match day is near in {arr_city} for the {subject_name}, a party of {required_pax}.\nGive them a smooth flight so that they arrive rested and ready.',
    ja: '{subject_name}{required_pax}名が試合のため{arr_city}へ向かいます。\n万全のコンディションで到着できるよう、揺れの少ない運航をお願いします。',
  },
  competitive_charter_entertainment_tour_001: {
    ko: '공연을 위해 이동하는 {subject_name} {required_pax}명의 전세편입니다.\n막이 오르기 전에 {dep_name}에서 {arr_name}까지 모셔 주세요.',
    en: 'The next show is waiting for the {subject_name}, a party of {required_pax}.\nFly them from {dep_name} to {arr_name} before the curtain rises.',
    ja: '公演のため移動する{subject_name}{required_pax}名のチャーター便です。\n開演に間に合うよう、{dep_name}から{arr_name}までお送りください。',
  },
  competitive_charter_government_team_001: {
    ko: '공무로 이동하는 {subject_name} {required_pax}명의 전세편입니다.\n보안에 유의하며 {arr_name}까지 정시에 수송해 주세요.',
    en: 'An official charter is required for the {subject_name}, a party of {required_pax}.\nGet them to {arr_name} securely and on time.',
    ja: '公務で移動する{subject_name}{required_pax}名のチャーター便です。\nセキュリティに配慮し、{arr_name}まで定刻どおりに輸送してください。',
  },
  competitive_vip_government_official_001: {
    ko: '{arr_city} 공식 일정에 참석하는 {subject_name} 의전 수송 의뢰입니다.\n보안을 유지하며 일정에 맞춰 모셔 주세요.',
    en: 'An official engagement in {arr_city} awaits the {subject_name}.\nKeep the flight secure and precisely on schedule.',
    ja: '{arr_city}での公式行事に出席する{subject_name}の専用便です。\nセキュリティを確保し、予定どおりお送りください。',
  },
  competitive_vip_military_command_001: {
    ko: '군 지휘부를 위한 비공개 이동편입니다.\n운항 정보를 철저히 보호하고 일정을 정확히 지켜 주세요.',
    en: 'A confidential flight is required for senior military command.\nProtect the flight details and keep exactly to the schedule.',
    ja: '軍司令部のための非公開移動便です。\n運航情報の機密を守り、予定どおり正確に運航してください。',
  },
  competitive_vip_executive_001: {
    ko: '중요한 회의를 앞둔 {subject_name} 전용편입니다.\n{dep_name}에서 {arr_name}까지 조용하고 편안하게 모셔 주세요.',
    en: 'An important meeting lies ahead for the {subject_name}.\nProvide a quiet, comfortable flight from {dep_name} to {arr_name}.',
    ja: '重要な会議を控えた{subject_name}の専用便です。\n{dep_name}から{arr_name}まで、静かで快適なフライトをお願いします。',
  },
  competitive_vip_family_office_001: {
    ko: '사생활을 중시하는 고객 가족의 전용편입니다.\n탑승객 정보를 보호하며 편안하게 모셔 주세요.',
    en: 'A family that values its privacy has requested a private flight.\nBe discreet, and make the journey a comfortable one.',
    ja: 'プライバシーを大切にされるご家族の専用便です。\n搭乗者の情報を守り、快適な空の旅をお届けください。',
  },
  competitive_vip_entertainment_001: {
    ko: '{arr_city} 일정을 앞둔 {subject_name} 전용편입니다.\n팬과 취재진의 눈에 띄지 않게 조용히 모셔 주세요.',
    en: 'Fans and cameras are already waiting in {arr_city}. Your guests: {subject_name}.\nKeep the flight quiet and the arrival discreet.',
    ja: '{arr_city}での仕事を控えた{subject_name}の専用便です。\nファンや報道陣に気づかれないよう、静かにお送りください。',
  },
  competitive_vip_sports_star_001: {
    ko: '큰 대회를 앞둔 {subject_name} 전용편입니다.\n컨디션이 흐트러지지 않도록 {arr_name}까지 편안하게 모셔 주세요.',
    en: 'A major competition is coming up. Your guests: {subject_name}.\nFly smoothly to {arr_name} so that they arrive at their best.',
    ja: '大きな大会を控えた{subject_name}の専用便です。\n疲れを残さないよう、{arr_name}まで快適にお送りください。',
  },
  competitive_pax_technical_team_001: {
    ko: '현장 작업에 투입될 {subject_name} {required_pax}명의 이동편입니다.\n{dep_name}에서 {arr_name}까지 지체 없이 수송해 주세요.',
    en: 'An on-site job is waiting for the {subject_name}, a team of {required_pax}.\nFly them from {dep_name} to {arr_name} without delay.',
    ja: '現場作業に向かう{subject_name}{required_pax}名の移動便です。\n{dep_name}から{arr_name}まで、遅れのないよう輸送してください。',
  },
  competitive_pax_inspection_team_001: {
    ko: '{arr_city} 현장 점검에 나서는 {subject_name} {required_pax}명의 이동편입니다.\n점검 시작에 늦지 않도록 정시에 운항해 주세요.',
    en: 'A site in {arr_city} is due for inspection by the {subject_name}, a team of {required_pax}.\nKeep the flight on time so that the work can start as planned.',
    ja: '{arr_city}の現地検査に向かう{subject_name}{required_pax}名の移動便です。\n検査の開始に遅れないよう、定時運航をお願いします。',
  },
  competitive_pax_medical_team_001: {
    ko: '긴급 의료 지원에 나서는 {subject_name} {required_pax}명의 이동편입니다.\n{arr_name}까지 최대한 신속하게 수송해 주세요.',
    en: 'Urgent medical help is on its way with the {subject_name}, a team of {required_pax}.\nGet them to {arr_name} as quickly as you safely can.',
    ja: '緊急の医療支援に向かう{subject_name}{required_pax}名の移動便です。\n{arr_name}まで、できる限り迅速に輸送してください。',
  },
  competitive_pax_research_team_001: {
    ko: '새로운 연구를 시작하는 {subject_name} {required_pax}명의 이동편입니다.\n{dep_name}에서 {arr_name}까지 장비와 함께 안전하게 수송해 주세요.',
    en: 'New research is about to begin for the {subject_name}, a team of {required_pax}.\nFly them and their instruments safely from {dep_name} to {arr_name}.',
    ja: '研究活動に向かう{subject_name}{required_pax}名の移動便です。\n{dep_name}から{arr_name}まで、機材とともに安全に輸送してください。',
  },
  competitive_pax_regional_business_001: {
    ko: '{arr_city} 출장길에 오르는 {subject_name} {required_pax}명의 이동편입니다.\n업무에 차질이 없도록 정시에 운항해 주세요.',
    en: 'Business is calling in {arr_city} for the {subject_name}, a group of {required_pax}.\nA punctual flight will keep their meetings on track.',
    ja: '{arr_city}へ出張する{subject_name}{required_pax}名の移動便です。\n仕事に支障が出ないよう、定時運航をお願いします。',
  },
} satisfies TextTable;
