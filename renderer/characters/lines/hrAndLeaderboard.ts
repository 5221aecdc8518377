/** What the HR manager says about the company and its staff, and beside the ranking of all players' companies. */
import type { DialogueSet } from '../chooseDialogueLine.ts';

export const HR_DIALOGUES = {
  IDLE: [
    {
      ko: '월급날은 약속이에요. 달력에 크게 적어 뒀어요.',
      en: "Payday is a promise. I've circled it on the calendar.",
      ja: '給料日は約束です。カレンダーに大きく書いておきました。',
    },
    {
      ko: '좋은 사람은 기다려 주지 않아요. 채용 한번 보실래요?',
      en: "Good people don't wait around. Shall we look at recruiting?",
      ja: 'いい人材は待ってくれません。採用を見てみませんか？',
    },
    {
      ko: '충성도는 하루아침에 안 생겨요. 잃는 건 금방이고요.',
      en: 'Loyalty takes months to build and one bad week to lose.',
      ja: '忠誠心は一日では育ちません。失うのはすぐですが。',
    },
    {
      ko: '대기가 길어지면 직원 마음도 떠나요.',
      en: 'Leave people on standby too long and they start to drift away.',
      ja: '待機が長いと、心が離れていきますよ。',
    },
    {
      ko: '오늘 본 이력서, 취미가 착륙이래요. 마음에 들어요.',
      en: "One résumé today lists landing as a hobby. I'm intrigued.",
      ja: '今日の履歴書、趣味が「着陸」でした。気になりますね。',
    },
    {
      ko: '직원들 생일은 다 외우고 있어요. 대표님 것도요.',
      en: "I know everybody's birthday here. Yours too, boss.",
      ja: '社員の誕生日は全部覚えています。社長のも。',
    },
    {
      ko: '급여가 제때 나가면 아침 인사가 밝아져요.',
      en: 'When pay is on time, even the good mornings sound better.',
      ja: '給料が期日どおりだと、朝の挨拶が明るくなります。',
    },
    {
      ko: '면접 의자를 바꿨어요. 편하면 솔직해지거든요.',
      en: 'I bought a softer interview chair. Comfort makes people honest.',
      ja: '面接用の椅子を替えました。楽だと正直になれるんです。',
    },
    {
      ko: '다들 자기 자리가 있을 때 일을 제일 잘해요.',
      en: 'Everyone does best with a post of their own.',
      ja: 'みんな、自分の持ち場があるときが一番よく働きます。',
    },
  ],
  CLICK: [
    {
      ko: '좋은 직원은 찾는 것보다 지키는 게 어려워요.',
      en: 'Finding good people is hard. Keeping them is harder.',
      ja: 'いい人は、見つけるより引き留めるほうが難しいんです。',
    },
    {
      ko: '칭찬은 무료예요, 대표님. 자주 쓰세요.',
      en: 'Praise is free, boss. Spend it often.',
      ja: '褒め言葉は無料です、社長。どんどん使ってください。',
    },
    {
      ko: '등급이 전부는 아니에요. 성실한 사람이 오래가요.',
      en: "A grade isn't everything. Steady people go a long way.",
      ja: 'グレードがすべてではありません。誠実な人は長続きします。',
    },
    {
      ko: '누가 떠나고 싶어 하는지는 커피 마시는 얼굴에 다 쓰여 있어요.',
      en: "I can tell who's thinking of leaving by how they sip coffee.",
      ja: '辞めたい人は、コーヒーの飲み方で分かります。',
    },
    {
      ko: '인재요? 먼저 인사하는 사람을 보세요.',
      en: 'Looking for talent? Watch who says hello first.',
      ja: 'いい人材ですか？先に挨拶する人を見てください。',
    },
    {
      ko: '승진 얘기는 언제나 환영이에요. 제 것도요.',
      en: 'Promotions keep people here. Mine would, too.',
      ja: '昇進の話は大歓迎です。私のも含めて。',
    },
    {
      ko: '한 명 더 뽑을까요? 책상은 제가 구해 올게요.',
      en: "One more hire? I'll find the desk.",
      ja: 'もう一人採りますか？机は私が用意します。',
    },
  ],
  CONDITIONAL: [
    {
      condition: ({ staff }) => !!staff?.hasStrike,
      lines: [
        {
          ko: '태업 중인 직원이 있어요. 먼저 이야기를 들어 봐야 해요.',
          en: 'Someone is on strike. We should listen before we talk.',
          ja: 'ストライキ中の社員がいます。まず話を聞きましょう。',
        },
        {
          ko: '빈 의자에 종이가 붙어 있어요. "태업 중"이래요.',
          en: 'There\'s a note on an empty chair. It says "On strike."',
          ja: '空いた椅子に貼り紙が。「ストライキ中」だそうです。',
        },
        {
          ko: '태업은 갑자기 생기지 않아요. 우리가 놓친 게 있을 거예요.',
          en: "Strikes don't come out of nowhere. We missed something.",
          ja: 'ストライキは突然起きません。何か見落としたんです。',
        },
        {
          ko: '일손을 놓은 직원이 있어요, 대표님. 태업부터 풀어야 해요.',
          en: 'Someone has stopped working, boss. That strike comes first.',
          ja: '仕事を止めた社員がいます、社長。ストライキの解決が先です。',
        },
      ],
    },
    {
      condition: ({ staff }) => !!staff?.hasOverdue,
      lines: [
        {
          ko: '아직 월급을 못 받은 직원이 있어요. 꼭 해결해 주세요.',
          en: "Some of our people haven't been paid. Please settle it.",
          ja: 'まだ給料を受け取っていない社員がいます。お願いします。',
        },
        {
          ko: '밀린 급여 때문에 복도가 조용해요. 너무 조용해요.',
          en: 'Wages are overdue, and the hallway is quiet. Too quiet.',
          ja: '給料の遅れで廊下が静かです。静かすぎます。',
        },
        {
          ko: '월급이 밀리면 불만에도 이자가 붙어요.',
          en: 'Late pay collects interest. In grudges, I mean.',
          ja: '給料が遅れると、不満にも利子がつきます。',
        },
      ],
    },
    {
      condition: ({ finance }) => !!finance && finance.weeklyExpense > finance.balance,
      lines: [
        {
          ko: '이번 주 급여가 잔고보다 많아요. 서둘러야 해요.',
          en: "This week's payroll is more than we have. We need income.",
          ja: '今週の給与が残高を超えています。急いで稼がないと。',
        },
        {
          ko: '세 번 계산했는데, 월급 줄 돈이 모자라요.',
          en: "I ran the numbers three times. We can't make payroll.",
          ja: '三回計算しましたが、給料分が足りません。',
        },
        {
          ko: '의뢰 몇 건만 빨리 끝내면 급여를 맞출 수 있어요.',
          en: 'A few quick contracts would get us to payday.',
          ja: '依頼を何件か片づければ、給料日に間に合います。',
        },
        {
          ko: '지금은 채용보다 잔고예요. 급여가 모자라거든요.',
          en: 'No new hires for now. Payroll comes up short as it is.',
          ja: '今は採用より残高です。給与が足りません。',
        },
        {
          ko: '월급이 모자란다는 얘기, 아직 아무한테도 안 했어요.',
          en: "I haven't told the others that we're short for payday.",
          ja: '給料が足りないこと、みんなにはまだ話していません。',
        },
      ],
    },
    {
      condition: ({ staff }) => !!staff?.hasLowLoyalty,
      lines: [
        {
          ko: '마음이 떠난 것 같은 직원이 있어요. 한번 챙겨 주세요.',
          en: 'One of us seems unhappy here. A kind word might help.',
          ja: '元気のない社員がいます。声をかけてみませんか？',
        },
        {
          ko: '요즘 인사를 안 받는 사람이 있어요. 걱정되네요.',
          en: "Somebody has stopped saying good morning. I'm worried.",
          ja: '最近、挨拶を返さない人がいます。心配です。',
        },
        {
          ko: '구인 광고를 읽는 직원을 봤어요. 우리 광고가 아니었어요.',
          en: 'I saw one of ours reading job ads. Not our job ads.',
          ja: '求人広告を読んでいる社員を見ました。うちのではありません。',
        },
      ],
    },
    {
      condition: ({ staff }) => !!staff?.hasInactive,
      lines: [
        {
          ko: '뽑아 놓고 자리를 안 준 직원이 있어요.',
          en: 'We hired someone and never gave them a post.',
          ja: '採用したのに、配属していない社員がいます。',
        },
        {
          ko: '대기실 카드놀이가 길어지네요. 일을 좀 주시죠.',
          en: 'The lounge card games are getting long. Find them work?',
          ja: '控え室のトランプが長引いています。何か仕事を頼みませんか？',
        },
        {
          ko: '자리가 없으면 월급도 없어요. 마음이 먼저 떠납니다.',
          en: "No post, no pay. They'll lose heart soon, boss.",
          ja: '持ち場がなければ給料も出ません。心が先に離れますよ。',
        },
      ],
    },
    {
      condition: ({ finance }) => !!finance && finance.balance > 4 * finance.weeklyExpense,
      lines: [
        {
          ko: '회사 금고가 든든해요. 잠이 잘 와요.',
          en: 'Our finances are solid. I sleep well these days.',
          ja: '会社の財政は安泰です。よく眠れます。',
        },
        {
          ko: '이 정도면 좋은 사람을 더 모셔 와도 되겠어요.',
          en: 'We can afford a few more good people now.',
          ja: 'これなら、いい人をもっと迎えられますね。',
        },
        {
          ko: '몇 주 치 급여가 넉넉히 있어요. 보기 좋네요.',
          en: 'There are weeks of payroll in the bank. A lovely sight.',
          ja: '何週間分もの給与が口座にあります。いい眺めです。',
        },
        {
          ko: '직원들 표정이 밝아요. 통장도 밝고요.',
          en: 'The staff are smiling. So is the bank account.',
          ja: '社員の表情が明るいです。通帳の数字も。',
        },
        {
          ko: '투자할 때가 왔어요. 사람이든, 비행기든요.',
          en: 'A good time to invest. In people, or in planes.',
          ja: '投資の時期ですね。人にも、飛行機にも。',
        },
        {
          ko: '잔고가 이 정도면, 커피 머신 얘기를 꺼내도 될까요?',
          en: 'With a balance like this, may I bring up the coffee machine?',
          ja: 'この残高なら、コーヒーマシンの話をしてもいいですか？',
        },
        {
          ko: '돈 걱정이 없으니 사람 걱정만 하면 되네요.',
          en: 'No money worries. That leaves me free to worry about people.',
          ja: 'お金の心配がないので、人の心配に専念できます。',
        },
        {
          ko: '장부가 아주 예뻐요. 재미로 두 번 읽었어요.',
          en: 'The books look lovely. I read them twice, for fun.',
          ja: '帳簿がきれいです。楽しくて二度読みました。',
        },
      ],
    },
    {
      condition: ({ aircraftSlot }) => !!aircraftSlot && aircraftSlot.used < aircraftSlot.capacity,
      lines: [
        {
          ko: '비행기 한 대 더 둘 자리가 있어요. 어떠세요?',
          en: "There's room in the fleet. How about another aircraft?",
          ja: '機体をもう一機置く余裕があります。いかがですか？',
        },
        {
          ko: '한 대 더 늘리면 조종사들이 좋아할 거예요.',
          en: 'One more plane, and the pilots would love you for it.',
          ja: 'もう一機増えたら、パイロットたちが喜びますよ。',
        },
        {
          ko: '비어 있는 주기장이 자꾸 눈에 밟혀요.',
          en: 'That empty parking spot keeps looking at me.',
          ja: '空いた駐機スポットが気になって仕方ありません。',
        },
        {
          ko: '항공기 시장은 둘러보셨어요? 자리는 있습니다.',
          en: 'Been to the aircraft market lately? We do have space.',
          ja: '航空機市場は見ましたか？置き場所ならあります。',
        },
        {
          ko: '비행기가 늘면 의뢰도 늘고, 채용도 늘고. 저는 좋아요.',
          en: "More planes, more contracts, more hiring. I'm all for it.",
          ja: '機体が増えれば依頼も増え、採用も増えます。賛成です。',
        },
        {
          ko: '우리 회사, 아직 클 자리가 남아 있어요. 재 봤어요.',
          en: 'This company still has room to grow. I measured.',
          ja: 'うちの会社には、まだ伸びる余地があります。測りました。',
        },
      ],
    },
  ],
} satisfies DialogueSet;

export const LB_DIALOGUES = {
  IDLE: [
    {
      ko: '세계 순위표예요. 우리 이름 찾으셨어요?',
      en: 'Here are the world rankings. Have you found our name?',
      ja: '世界ランキングです。うちの名前、見つけました？',
    },
    {
      ko: '다른 항공사들도 쉬지 않네요. 방심은 금물이에요.',
      en: "The other airlines never rest. Let's not get comfortable.",
      ja: '他の航空会社も休みませんね。油断は禁物です。',
    },
    {
      ko: '순위는 자산이랑 비행 거리를 봐요. 골고루 챙겨야죠.',
      en: "The rankings count assets and distance. Let's work on both.",
      ja: 'ランキングは資産と飛行距離を見ます。両方大事です。',
    },
    {
      ko: '위쪽 회사들도 처음엔 한 대로 시작했대요.',
      en: 'The airlines at the top started with a single plane, too.',
      ja: '上位の会社も、最初は一機から始めたそうです。',
    },
    {
      ko: '순위표를 복도에 붙였어요. 우리 줄엔 형광펜을 칠했고요.',
      en: 'I pinned the rankings up in the hallway and marked our line.',
      ja: 'ランキングを廊下に貼りました。うちの行には蛍光ペンで。',
    },
  ],
  CLICK: [
    {
      ko: '의뢰를 할 때마다 순위가 가까워져요. 한 건 더 어때요?',
      en: 'Every contract moves us closer. How about one more?',
      ja: '依頼をこなすほど上に近づきます。もう一件どうですか？',
    },
    {
      ko: '비행 시간을 쌓으세요. 시간은 거짓말을 안 해요.',
      en: "Build up flight time. Hours don't lie.",
      ja: '飛行時間を積みましょう。時間は嘘をつきません。',
    },
    {
      ko: '더 멀리 날수록 저 위가 가까워져요.',
      en: 'The farther we fly, the closer we get to the top.',
      ja: '遠くへ飛ぶほど、頂点が近づきます。',
    },
    {
      ko: '1등이요? 할 수 있어요. 트로피 놓을 자리도 비웠어요.',
      en: "First place? We'll get there. I've cleared a shelf for the cup.",
      ja: '一位ですか？なれます。トロフィーの棚も空けました。',
    },
  ],
} satisfies DialogueSet;
