/** What the company's own dispatcher says, and what the local dispatcher says at an airport where the company has none. */
import type { DialogueContext, DialogueSet } from '../chooseDialogueLine.ts';

/** Returns how much more the newest flight earned than the previous one: 0.3 means 30 % more. Without two flights, returns 0. */
const profitGrowth = ({ recentFlights: [newest, older] = [] }: DialogueContext): number =>
  // The older amount is taken without its sign, so that a profit after a loss counts as growth.
  newest && older?.net_earned ? (newest.net_earned - older.net_earned) / Math.abs(older.net_earned) : 0;

export const DISPATCHER_DIALOGUES = {
  IDLE: [
    {
      ko: '오늘 들어온 의뢰, 보기 좋게 정리해 뒀어요.',
      en: "Today's contracts are sorted and ready for you.",
      ja: '今日の依頼、見やすく並べておきました。',
    },
    {
      ko: '응급 환자 이송은 한시가 급해요. 먼저 봐 주세요.',
      en: "Medevac flights can't wait. Please look at those first.",
      ja: '救急搬送は一刻を争います。先に見てください。',
    },
    {
      ko: 'VIP 손님은 부드러운 착륙을 좋아하세요. 아주 많이요.',
      en: 'VIP passengers like a smooth landing. They really do.',
      ja: 'VIPのお客様は、やわらかい着陸がお好きです。とても。',
    },
    {
      ko: '맡은 의뢰를 포기하면 회사 평판이 떨어져요.',
      en: 'Abandoning a contract hurts our reputation. Choose with care.',
      ja: '受けた依頼を放棄すると、会社の評判が下がります。',
    },
    {
      ko: '날씨가 나쁠수록 보너스는 커져요. 위험도 같이요.',
      en: 'The worse the weather, the bigger the bonus. And the risk.',
      ja: '天気が悪いほどボーナスは増えます。危険も増えますが。',
    },
    {
      ko: '좋은 의뢰는 금방 없어져요. 망설이면 늦습니다.',
      en: 'Good contracts go fast. Blink and someone else has them.',
      ja: 'いい依頼はすぐなくなります。迷っていると逃しますよ。',
    },
    {
      ko: '어디로 가시든 안전하게 다녀오세요.',
      en: 'Wherever you head today, fly safe.',
      ja: 'どこへ行くにも、安全第一で行ってらっしゃい。',
    },
    {
      ko: '멀리 가는 의뢰도, 저녁 전에 돌아올 의뢰도 있어요.',
      en: 'Some of these go far. Some get you home for dinner.',
      ja: '遠くへ行く依頼も、夕食までに帰れる依頼もありますよ。',
    },
    {
      ko: '착륙 보고가 들어올 때까지 자리를 지킬게요.',
      en: "I'll be at my desk until you're back on the ground.",
      ja: '着陸の報告が入るまで、席を離れません。',
    },
    {
      ko: '화물, 승객, 급한 일. 오늘은 어떤 기분이세요?',
      en: "Cargo, passengers, something urgent: what's it to be?",
      ja: '貨物、乗客、急ぎの依頼。今日はどんな気分ですか？',
    },
  ],
  CLICK: [
    {
      ko: '잠깐만요, 의뢰서가 무너질 것 같아서요.',
      en: 'One second. This stack of contracts is about to fall over.',
      ja: '少々お待ちを。依頼書の山が崩れそうで。',
    },
    {
      ko: '야근 수당, 잊지 않으셨죠?',
      en: "You haven't forgotten my overtime pay, have you?",
      ja: '残業代のこと、覚えてますよね？',
    },
    {
      ko: '저도 한번 따라가고 싶어요. 창가 자리로요.',
      en: "I'd love to come along one day. Window seat, please.",
      ja: '私も一度飛んでみたいです。窓側の席で。',
    },
    {
      ko: '전화 세 대가 동시에 울려요. 어느 걸 받을까요?',
      en: 'Three phones are ringing. Which one would you answer?',
      ja: '電話が三台同時に鳴っています。どれに出ましょう？',
    },
    {
      ko: '색깔별로 정리하는 중이에요. 건드리시면 안 돼요.',
      en: "I'm sorting by color. Please don't touch anything.",
      ja: '色別に整理中です。触ってはだめですよ。',
    },
    { ko: '점심이요? 그게 뭐였더라….', en: 'Lunch? Remind me, what was that again?', ja: 'お昼ですか？それ、何でしたっけ。' },
    {
      ko: '책상 위의 모형이요? 제 항공사예요. 아직 한 대뿐이지만요.',
      en: "The model on my desk? That's my airline. One plane so far.",
      ja: '机の模型ですか？私の航空会社です。まだ一機ですけど。',
    },
  ],
  WEATHER: {
    VFR: [
      {
        ko: '하늘이 활짝 열렸어요. 멀어도 벌이가 좋은 의뢰를 노려 보세요!',
        en: 'Clear skies! A fine day for the long, well-paid runs.',
        ja: '空が開けています。遠くて報酬のいい依頼を狙いましょう！',
      },
      {
        ko: '이런 날씨엔 가장 긴 노선부터 권해 드려요.',
        en: "In weather like this, I'd start with the longest route we have.",
        ja: 'この天気なら、一番長い路線からおすすめします。',
      },
      {
        ko: '시야가 좋네요. 장거리로 크게 벌어 오실래요?',
        en: 'You can see for miles. How about a big long-haul payday?',
        ja: '見通しは最高です。長距離で大きく稼いできませんか？',
      },
    ],
    MVFR: [
      {
        ko: '구름이 낮아요. 가시더라도 조심하세요.',
        en: 'The clouds are low. Go if you like, but take care.',
        ja: '雲が低めです。飛ぶなら気をつけてください。',
      },
      {
        ko: '시야가 애매하네요. 대체 공항을 꼭 정해 두세요.',
        en: 'Visibility is so-so. Do pick an alternate before you go.',
        ja: '視界がいまひとつです。代替空港を必ず決めておいてください。',
      },
      {
        ko: '날 수는 있지만, 연료는 평소보다 더 실으세요.',
        en: 'Flyable, yes. But take more fuel than usual.',
        ja: '飛べますが、燃料はいつもより多めにどうぞ。',
      },
    ],
    IFR: [
      {
        ko: '오늘은 쉬셔도 돼요. 꼭 가신다면 짧은 의뢰로요.',
        en: 'You could stay in today. If you must go, keep it short.',
        ja: '今日は休んでもいいんですよ。行くなら短い依頼にしましょう。',
      },
      {
        ko: '계기 비행 날씨예요. 가까운 곳만 다녀오시죠.',
        en: "That's instrument weather out there. Somewhere close, maybe?",
        ja: '計器飛行の天気です。今日は近場にしませんか。',
      },
      {
        ko: '창밖이 온통 회색이에요. 커피부터 한잔하실래요?',
        en: "It's all gray out there. How about a coffee first?",
        ja: '窓の外は灰色一色です。まずコーヒーにしませんか？',
      },
      {
        ko: '장거리는 날이 개면 하시죠. 오늘은 가까운 데가 좋아요.',
        en: 'Save the long hauls for a better day. Nearby is plenty.',
        ja: '長距離は晴れた日にしましょう。今日は近場で十分です。',
      },
    ],
    LIFR: [
      {
        ko: '활주로 끝이 안 보여요. 오늘은 그냥 계세요, 네?',
        en: "I can't see the end of the runway. Stay in today, please?",
        ja: '滑走路の端が見えません。今日はやめておきませんか？',
      },
      {
        ko: '보너스가 아무리 커도 목숨보다 크진 않아요.',
        en: "The bonus is big. It isn't bigger than you are.",
        ja: 'ボーナスがいくら大きくても、命より大きくはありません。',
      },
      {
        ko: '꼭 나가셔야 한다면 제일 짧은 걸로 고르세요.',
        en: 'If you really must fly, take the shortest one on the board.',
        ja: 'どうしても飛ぶなら、一番短い依頼にしてください。',
      },
      {
        ko: '새들도 걸어 다니는 날씨예요. 쉬었다 가세요.',
        en: 'Even the birds are walking today. Sit this one out.',
        ja: '鳥も歩いている天気です。今日は休みましょう。',
      },
    ],
  },
  CONDITIONAL: [
    {
      condition: ({ lastFlight }) => lastFlight?.mission_type === 'VIP',
      lines: [
        {
          ko: 'VIP 손님 모시느라 고생하셨어요. 까다로운 분이셨죠?',
          en: 'Thank you for flying that VIP. Not an easy guest, I hear.',
          ja: 'VIPのフライト、お疲れさまでした。気を遣われたでしょう？',
        },
        {
          ko: 'VIP 비행은 늘 긴장돼요. 잘 다녀와 주셔서 고마워요.',
          en: 'VIP flights always make me nervous. Thank you for that one.',
          ja: 'VIPのフライトはいつも緊張します。ありがとうございました。',
        },
        {
          ko: '그 VIP 손님, 요구가 끝이 없으셨죠. 감사합니다.',
          en: 'That VIP wanted everything just so. Thanks for your patience.',
          ja: 'あのVIPの方、ご要望が多かったでしょう。感謝しています。',
        },
        {
          ko: 'VIP 의뢰까지 해내시다니, 제가 다 뿌듯하네요.',
          en: "You even handled that VIP run. Thank you, I'm so proud.",
          ja: 'VIPの依頼までこなすなんて、私まで誇らしいです。',
        },
      ],
    },
    {
      // The newest flight must have made a profit, too: after a great loss, even a smaller loss counts as growth.
      condition: (context) => profitGrowth(context) >= 0.3 && (context.recentFlights?.[0]?.net_earned ?? 0) > 0,
      lines: [
        {
          ko: '그 전보다 훨씬 많이 벌었어요! 이대로만 가요!',
          en: 'That one paid far better than the last! More of these!',
          ja: '前の便よりずっと稼げましたね！この調子です！',
        },
        {
          ko: '수익 그래프가 위로 쭉 올라갔어요. 액자에 넣을까요?',
          en: 'The profit line went straight up. Shall I frame it?',
          ja: '利益のグラフが一気に上がりました。額に入れましょうか？',
        },
        {
          ko: '지난 비행 수익, 두 번 계산했어요. 진짜더라고요!',
          en: 'I added up that last flight twice. The profit is real!',
          ja: '前回の利益、二度計算しました。本当でした！',
        },
        {
          ko: '벌이가 정말 좋네요! 이런 의뢰만 모아 드리고 싶어요.',
          en: 'What a profit! I wish I had a whole board of those.',
          ja: 'すごい利益です！こんな依頼ばかり集めたいですね。',
        },
      ],
    },
    {
      condition: (context) => profitGrowth(context) <= -0.3,
      lines: [
        {
          ko: '지난 비행은 수익이 좀 아쉬웠어요. 다음에 만회하죠.',
          en: "That last flight earned a bit less. We'll make it up.",
          ja: '前回は利益が少し物足りませんでした。次で取り返しましょう。',
        },
        {
          ko: '벌이가 줄었네요. 제가 더 좋은 의뢰를 찾아볼게요.',
          en: 'Earnings are down. Let me find you something better.',
          ja: '稼ぎが減りましたね。もっといい依頼を探します。',
        },
        {
          ko: '매번 잘 벌 수는 없죠. 너무 속상해하지 마세요.',
          en: "They can't all pay well. Don't let it get you down.",
          ja: '毎回うまくはいきません。元気を出してください。',
        },
        {
          ko: '비용이 좀 나갔나 봐요. 다음엔 더 나을 거예요.',
          en: 'Costs must have eaten into that one. Next time, then.',
          ja: '経費がかさんだようですね。次はきっと良くなります。',
        },
      ],
    },
    {
      condition: ({ reputation = 100 }) => reputation < 40,
      lines: [
        {
          ko: '아직 우리를 못 미더워하는 의뢰인이 많아요. 평판부터 쌓아요.',
          en: "Many clients don't trust us yet. Let's build our reputation.",
          ja: 'まだうちを信用していない依頼主が多いです。まずは評判を上げましょう。',
        },
        {
          ko: '평판이 낮으면 대출 이자가 높아요. 의뢰를 하나씩 완수해요.',
          en: 'A poor reputation makes loans expensive. One good flight at a time.',
          ja: '評判が低いと、ローンの金利が高くなります。一つずつ確実にいきましょう。',
        },
        {
          ko: '전화가 좀처럼 안 울리네요. 우리 평판 때문일까요?',
          en: 'The phone hardly ever rings. Is it our reputation?',
          ja: '電話がなかなか鳴りません。うちの評判のせいでしょうか。',
        },
      ],
    },
  ],
} satisfies DialogueSet;

export const GENERAL_DISPATCHER_DIALOGUES = {
  IDLE: [
    {
      ko: '어서 오세요. 오늘은 어디까지 가세요?',
      en: 'Welcome! Where are you headed today?',
      ja: 'ようこそ。本日はどちらまで行かれますか？',
    },
    {
      ko: '브리핑이 필요하시면 말씀하세요.',
      en: "Just say so if you'd like a briefing.",
      ja: 'ブリーフィングが必要でしたら、お知らせください。',
    },
    {
      ko: '출발 전에 날씨를 꼭 확인하세요.',
      en: 'Please check the weather before you leave.',
      ja: '出発前に、天気のご確認をお願いします。',
    },
    {
      ko: '연료는 충분하신가요? 급유차를 불러 드릴 수 있어요.',
      en: 'Got enough fuel? I can call the truck for you.',
      ja: '燃料は足りていますか？給油車をお呼びできますよ。',
    },
    {
      ko: '고향은 어디세요? 그쪽 날씨는 어떤가요?',
      en: 'Where are you from? How is the weather there?',
      ja: 'ご出身はどちらですか？あちらの天気はいかがです？',
    },
    { ko: '저희 공항은 마음에 드세요?', en: 'How do you like our airport?', ja: '当空港はいかがですか？' },
    {
      ko: '이 지역 의뢰는 게시판에 모아 두었습니다.',
      en: 'The local contracts are up on the board.',
      ja: 'この地域の依頼は、掲示板にまとめてあります。',
    },
    {
      ko: '기체 점검은 마치셨나요? 서두르지 않으셔도 됩니다.',
      en: "Have you looked over your aircraft? There's no rush here.",
      ja: '機体の点検はお済みですか？ゆっくりで大丈夫ですよ。',
    },
    {
      ko: '계류장에서 길이 헷갈리시면 제가 안내해 드릴게요.',
      en: "If you lose your way on the apron, I'll gladly guide you.",
      ja: '駐機場で迷われたら、ご案内しますね。',
    },
    {
      ko: '대기실에 따뜻한 차가 있습니다. 편히 쉬다 가세요.',
      en: "There's hot tea in the lounge. Make yourself at home.",
      ja: '待合室に温かいお茶があります。ごゆっくりどうぞ。',
    },
    {
      ko: '도와드릴 일이 있으면 언제든 찾아 주세요.',
      en: 'If there is anything you need, come and find me.',
      ja: 'お困りのことがあれば、いつでもどうぞ。',
    },
    {
      ko: '안전하게 비행하세요. 또 들러 주시고요.',
      en: 'Have a safe flight, and do stop by again.',
      ja: '安全な空の旅を。またお立ち寄りください。',
    },
  ],
  CLICK: [
    { ko: '네, 무엇을 도와드릴까요?', en: 'Yes? How can I help?', ja: 'はい、ご用件は何でしょう？' },
    {
      ko: '서류는 여기에 서명해 주시면 됩니다.',
      en: 'For the paperwork, just sign here.',
      ja: '書類はこちらにサインをお願いします。',
    },
    {
      ko: '비행 계획서는 제출하셨나요?',
      en: 'Have you filed your flight plan yet?',
      ja: 'フライトプランはもう提出されましたか？',
    },
    {
      ko: '식사요? 정문 앞 국숫집을 추천해요.',
      en: 'Hungry? Try the noodle place by the main gate.',
      ja: 'お食事なら、正門前の麺のお店がおすすめです。',
    },
    {
      ko: '여기는 급할 게 없어요. 천천히 준비하세요.',
      en: 'Nobody hurries here. Take all the time you need.',
      ja: 'ここでは急ぐ人はいません。ご準備はごゆっくり。',
    },
    {
      ko: '그 항공사, 저도 이름을 들어 본 것 같아요.',
      en: "Your airline? I believe I've heard the name.",
      ja: 'そちらの航空会社、お名前を聞いたことがあります。',
    },
    {
      ko: '날씨가 바뀌면 바로 알려 드리겠습니다.',
      en: "I'll let you know the moment the weather changes.",
      ja: '天気が変わったら、すぐお知らせします。',
    },
    {
      ko: '떠나는 비행기를 보면 아직도 손을 흔들게 돼요.',
      en: 'I still wave at every plane that leaves. Old habit.',
      ja: '今でも、離陸する飛行機に手を振ってしまうんです。',
    },
  ],
} satisfies DialogueSet;
