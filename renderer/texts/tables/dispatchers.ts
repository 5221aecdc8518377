/** The texts in which the ten dispatchers introduce themselves. */
import type { TextTable } from '../findText.ts';

export const dispatchers = {
  'staffProfiles.dispatchers.hitomi.description': {
    ko: '기장님이 하늘을 보시는 동안, 저는 기장님의 세 시간 뒤를 보고 있어요. 커피 생각이 나실 시각도 비행 계획에 미리 넣어 두었답니다.',
    en: "While you watch the sky, Captain, I'm watching you three hours from now. The moment you'll want a coffee is already in the flight plan.",
    ja: '機長が空をご覧になっている間、私は機長の三時間後を見ています。コーヒーが恋しくなる時刻も、もう飛行計画に入れてありますよ。',
  },
  'staffProfiles.dispatchers.sieun.description': {
    ko: '노선은 전부 메모지 색깔로 관리해요. 파란색은 바다 건너, 초록색은 국내, 노란색은 급한 일. 노란색이 떨어지는 날이 제일 무섭습니다.',
    en: 'I run every route on sticky notes. Blue is overseas, green is domestic, yellow is urgent. Nothing scares me like running out of yellow.',
    ja: '路線は全部、付箋の色で管理しています。青は海の向こう、緑は国内、黄色は至急。黄色を切らす日がいちばん怖いです。',
  },
  'staffProfiles.dispatchers.haze.description': {
    ko: '안개만 끼면 다들 나를 찾더라. 이름 때문인지 실력 때문인지는 안 물어보기로 했어. 어느 쪽이든 비행기는 제시간에 뜨니까.',
    en: "The fog rolls in and suddenly everyone's looking for me. Might be the name, might be the talent. I've decided not to ask. The planes leave on time either way.",
    ja: '霧が出ると、みんな私を探しに来る。名前のせいか腕のせいかは、聞かないことにした。どっちにしても、便は定刻に出るしね。',
  },
  'staffProfiles.dispatchers.roux.description': {
    ko: '고향 뉴올리언스의 소스는 전부 루에서 시작해요. 네, 제 이름이요. 급하게 저으면 덩어리가 지고, 손을 멈추면 타 버리죠. 운항 일정도 똑같아요.',
    en: 'Back home in New Orleans, dinner starts with a roux. Yes, like me. Rush it and it turns lumpy; stop stirring and it burns. Schedules are no different.',
    ja: '故郷ニューオーリンズの料理は、ルーから始まります。ええ、私と同じ名前の。急いで混ぜるとダマになるし、手を止めると焦げる。運航スケジュールも同じですよ。',
  },
  'staffProfiles.dispatchers.sable.description': {
    ko: '등대지기 집에서 자랐어요. 불빛 하나만 있으면 배들은 알아서 집을 찾아왔죠. 그래서 저도 마지막 비행기가 내릴 때까지 불을 끄지 않아요.',
    en: "I grew up in a lighthouse keeper's family. One light was all the boats needed to find their way home. So mine stays on until the last plane has landed.",
    ja: '灯台守の家で育ちました。明かりがひとつあれば、船はちゃんと帰ってきます。だから私も、最後の便が降りるまで明かりを消しません。',
  },
  'staffProfiles.dispatchers.nell.description': {
    ko: '적어 두지 않으면 잊어버려서 뭐든 적어요. 덕분에 화물도 승객도 잃어버린 적이 없답니다. 수첩이요? 그건…… 지금 찾는 중이에요.',
    en: "If I don't write it down, it's gone, so I write everything down. I've never lost a crate or a passenger. My notebook? That one… I'm looking for it now.",
    ja: '書いておかないと忘れるので、何でも書きます。おかげで貨物もお客様もなくしたことがありません。手帳ですか？それは……今探しているところです。',
  },
  'staffProfiles.dispatchers.coda.description': {
    ko: '마지막 착륙 보고를 들어야 하루가 끝나요. 보고가 늦는 날엔 저도 퇴근을 미루죠. 마지막 음이 빠진 곡은 도저히 못 듣겠거든요.',
    en: 'My day ends with the last landing report. If it runs late, so do I. A piece without its final note is more than I can bear.',
    ja: '最後の着陸報告を聞かないと、一日が終わりません。報告が遅い日は、私も帰りません。最後の一音がない曲なんて、耐えられませんから。',
  },
  'staffProfiles.dispatchers.willa.description': {
    ko: '목표는 전화가 세 번 울리기 전에 받기! 지난주엔 일곱 번, 어제는 다섯 번, 오늘은 네 번이었어요. 이대로면 곧 울리기도 전에 받겠는데요?',
    en: "The goal: pick up before the third ring! Last week it took me seven, yesterday five, today four. At this rate I'll be answering before it even rings!",
    ja: '目標は、電話が三回鳴る前に出ること！先週は七回、昨日は五回、今日は四回でした。この調子なら、そのうち鳴る前に出られますよね？',
  },
  'staffProfiles.dispatchers.tove.description': {
    ko: '자전거로 출근하다 길을 잃었습니다. 이번 주만 두 번째네요. 비행기 길은 한 번도 잃은 적이 없으니 너무 걱정 마세요.',
    en: "I got lost cycling to work. Second time this week. I have yet to lose a plane, though, so please don't worry too much.",
    ja: '自転車で出勤する途中、道に迷いました。今週だけで二回目です。飛行機を迷子にしたことはまだないので、あまり心配しないでください。',
  },
  'staffProfiles.dispatchers.remi.description': {
    ko: '오늘의 목표, 점심 전에 의뢰 세 건. 지금까지 한 건. 그래도 내일 목표는 벌써 정했어요. 오늘 못 한 두 건이요.',
    en: "Today's goal: three missions before lunch. So far: one. On the bright side, tomorrow's goal is already set: the other two.",
    ja: '今日の目標、お昼までに依頼三件。今のところ一件。でも、明日の目標はもう決まりました。今日できなかった二件です。',
  },
} satisfies TextTable;
