/** What the hired pilot of the player's aircraft says. This pilot calls the player "Captain". */
import type { DialogueSet } from '../chooseDialogueLine.ts';
import { hasFlownFar, hasFlownInBadWeather, hasLandedHard, hasLandedSmoothly, hasWreckedAircraft } from './lastFlight.ts';

export const PILOT_DIALOGUES = {
  IDLE: [
    {
      ko: '체크리스트 준비됐습니다, 기장님.',
      en: 'Checklist is ready when you are, Captain.',
      ja: 'チェックリスト、準備できています、機長。',
    },
    {
      ko: '연료는 넉넉하게 실었어요. 돌아올 몫까지요.',
      en: 'I had them load plenty of fuel. Enough to come home on.',
      ja: '燃料は多めに積みました。帰りの分もです。',
    },
    {
      ko: '브리핑은 커피 마시면서 할까요?',
      en: 'Shall we do the briefing over coffee?',
      ja: 'ブリーフィング、コーヒーを飲みながらどうです？',
    },
    {
      ko: '항로를 지도에 그려 봤어요. 꽤 예쁜 선이 나오던데요.',
      en: 'I drew our route on the map. It makes a rather pretty line.',
      ja: '航路を地図に描いてみました。わりと、きれいな線ですよ。',
    },
    {
      ko: '외부 점검 끝냈습니다. 새 둥지는 없었어요.',
      en: 'Walk-around done. No birds have moved in.',
      ja: '外部点検、終わりました。鳥の巣はありませんでした。',
    },
    {
      ko: '이 공항 냄새가 좋아요. 깎은 풀이랑 연료 냄새요.',
      en: 'I like how this airport smells. Cut grass and fuel.',
      ja: 'この空港の匂い、好きなんです。刈った草と燃料の匂い。',
    },
    {
      ko: '고도계 맞춰 뒀어요. 한 번 더 확인해 주시겠어요?',
      en: 'Altimeters are set. Would you cross-check mine?',
      ja: '高度計、合わせました。もう一度確認をお願いできますか？',
    },
    {
      ko: '대체 공항도 골라 뒀어요. 안 쓰는 게 제일 좋지만요.',
      en: "I picked an alternate, too. Here's hoping we never need it.",
      ja: '代替空港も選んでおきました。使わずに済むのが一番ですけど。',
    },
    { ko: '관제탑 주파수 맞춰 놨습니다.', en: 'Tower is tuned in on radio one.', ja: '管制塔の周波数、合わせてあります。' },
    {
      ko: '활주로까지 가는 길을 외웠어요. 오늘은 안 헤매요.',
      en: 'I know the taxi route by heart. No wrong turns today.',
      ja: '滑走路までの道、覚えました。今日は迷いません。',
    },
    {
      ko: '좌석 높이는 그대로 두었어요, 기장님.',
      en: 'I left your seat just how you like it, Captain.',
      ja: '座席の位置、そのままにしてあります、機長。',
    },
    {
      ko: '짐은 고르게 실었어요. 무게중심도 딱 좋습니다.',
      en: 'The load is balanced. She should fly straight as an arrow.',
      ja: '荷物は均等に積みました。重心もばっちりです。',
    },
    {
      ko: '이륙 전에 물 한 잔 드세요. 하늘 위는 건조하거든요.',
      en: 'Have some water before takeoff. It gets dry up there.',
      ja: '離陸前にお水をどうぞ。上は乾燥しますから。',
    },
    {
      ko: '다음 의뢰만 정해 주시면 바로 준비할게요.',
      en: "Pick our next contract and I'll have us ready in no time.",
      ja: '次の依頼さえ決まれば、すぐに準備します。',
    },
    {
      ko: '새 항공 차트를 받았습니다. 활주로는 그대로 있네요.',
      en: 'New charts are in. The runway is still where we left it.',
      ja: '新しいチャートが届きました。滑走路は元の場所にありました。',
    },
    {
      ko: '엔진 소리가 좋으면 하루가 잘 풀리더라고요.',
      en: 'When the engine sounds right, the whole day goes right.',
      ja: 'エンジンの音がいい日は、だいたいうまくいきます。',
    },
    {
      ko: '비행 일지는 제가 쓸게요. 기장님은 하늘만 봐 주세요.',
      en: "I'll keep the logbook, Captain. You keep an eye on the sky.",
      ja: '飛行日誌は私が書きます。機長は空をお願いします。',
    },
    {
      ko: '앞유리 닦아 뒀어요. 손자국은 제 거였습니다.',
      en: 'I cleaned the windshield. The fingerprints were mine.',
      ja: '風防を拭いておきました。指紋は私のでした。',
    },
    { ko: '바람자루 한번 보고 올게요.', en: "I'll go and see what the windsock says.", ja: '吹き流し、ちょっと見てきますね。' },
  ],
  CLICK: [
    { ko: '네, 기장님?', en: 'Yes, Captain?', ja: 'はい、機長？' },
    { ko: '어깨에 뭐 묻었어요?', en: 'Is there something on my shoulder?', ja: '肩に何かついてます？' },
    {
      ko: '오른쪽 좌석도 편해요. 풍경은 반쪽이지만요.',
      en: "The right seat is fine. I only get half the view, that's all.",
      ja: '右席も悪くないですよ。景色は半分ですけど。',
    },
    {
      ko: '딴생각 안 했어요. 아주 조금만 했어요.',
      en: "I wasn't daydreaming. Only a little.",
      ja: '考えごとなんて、してません。少しだけです。',
    },
    {
      ko: '오늘 착륙은 제가 해 봐도 될까요?',
      en: 'Any chance I could take the landing today?',
      ja: '今日の着陸、私がやってみてもいいですか？',
    },
    {
      ko: '선글라스는 멋이 아니라 안전 장비예요. 대체로요.',
      en: 'My sunglasses are safety equipment. Mostly.',
      ja: 'サングラスはおしゃれじゃなくて安全装備です。だいたいは。',
    },
    {
      ko: '간식은 제 비행 가방에 있어요. 못 들은 걸로 해 주세요.',
      en: 'The snacks are in my flight bag. You never heard that.',
      ja: 'おやつはフライトバッグの中です。内緒ですよ。',
    },
    {
      ko: '출발할까요? 저는 벨트 맸습니다.',
      en: "Are we off? I'm already strapped in.",
      ja: '出発ですか？私はもうベルトを締めました。',
    },
    {
      ko: '그 버튼은 누르지 마세요! 아, 저를 누르신 거군요.',
      en: "Don't press that button! Oh. You pressed me.",
      ja: 'そのボタンは押さないで！あ、私を押したんですね。',
    },
    {
      ko: '무전 목소리를 연습하고 있었어요. 들으셨어요?',
      en: 'I was practicing my radio voice. Did you hear that?',
      ja: '無線の声を練習していたんです。聞こえました？',
    },
    {
      ko: '하늘이 좋아서 시작했는데, 서류가 더 많네요.',
      en: 'I signed up for the flying. Nobody mentioned the paperwork.',
      ja: '飛びたくて入ったのに、書類のほうが多いんです。',
    },
    {
      ko: '다음 쉬는 날이요? 비행기 타러 가려고요.',
      en: "My next day off? I'm going flying.",
      ja: '次の休みですか？飛行機に乗りに行きます。',
    },
    {
      ko: '기장님 농담은 순항 고도에서 듣는 게 제일 재밌어요.',
      en: 'Your jokes are best at cruising altitude, Captain.',
      ja: '機長の冗談は、巡航高度で聞くのが一番です。',
    },
    {
      ko: '안 졸았어요. 착륙에 대비해 눈을 아끼는 중이었죠.',
      en: "I wasn't asleep. I was saving my eyes for the landing.",
      ja: '寝てませんよ。着陸に備えて、目を休ませてました。',
    },
  ],
  WEATHER: {
    VFR: [
      {
        ko: '하늘이 정말 맑았죠? 산 너머까지 다 보였어요.',
        en: 'What a sky that was! You could see right past the hills.',
        ja: '本当に澄んだ空でしたね。遠くの山まで見えました。',
      },
      {
        ko: '그런 날씨라면 돈을 내고라도 날죠. 회계팀엔 비밀이에요.',
        en: "In weather like that I'd pay to fly. Don't tell payroll.",
        ja: 'あんな天気なら、お金を払ってでも飛びます。経理には内緒で。',
      },
      {
        ko: '구름이 거의 없었네요. 사진만 잔뜩 찍었어요.',
        en: 'Hardly a cloud up there. My camera is full.',
        ja: 'ほとんど雲のない空でしたね。写真を撮りすぎました。',
      },
      {
        ko: '활주로가 멀리서부터 보이니까 마음이 놓이더라고요.',
        en: 'I had the runway in sight ages before we got here. Lovely.',
        ja: '滑走路が遠くから見えて、気が楽でした。',
      },
      {
        ko: '창문만 열 수 있었으면 완벽한 비행이었어요.',
        en: 'If only the windows opened, it would have been perfect.',
        ja: '窓さえ開けば、完璧なフライトでした。',
      },
    ],
    MVFR: [
      {
        ko: '구름이 조금 낮았죠? 그래도 할 만했어요.',
        en: 'The clouds were a bit low, but we managed nicely.',
        ja: '雲が少し低かったですね。でも、なんとかなりました。',
      },
      {
        ko: '활주로가 뿌옇게 나타났을 때, 속으로 박수 쳤어요.',
        en: 'When the runway came out of the haze, I clapped. Quietly.',
        ja: 'もやの中から滑走路が見えたとき、心の中で拍手しました。',
      },
      {
        ko: '하늘이 회색이라 계기를 두 배로 봤어요.',
        en: 'Gray sky, so I watched the gauges twice as often.',
        ja: '空が灰色だったので、いつもの倍は計器を見てました。',
      },
      {
        ko: '구름을 잘 피하셨어요, 기장님.',
        en: 'Nicely steered around those clouds, Captain.',
        ja: '雲をうまくよけましたね、機長。',
      },
      {
        ko: '풍경은 별로였지만, 접근은 기억에 남겠어요.',
        en: 'Not much of a view, but an approach worth remembering.',
        ja: '景色はいまひとつでしたが、進入は思い出に残りそうです。',
      },
    ],
    IFR: [
      {
        ko: '계기만 보고 온 기분이에요. 손에 땀이 났습니다.',
        en: 'I hardly saw anything but gauges. My palms are still damp.',
        ja: '計器しか見ていない気がします。手に汗をかきました。',
      },
      {
        ko: '활주로 불빛이 그렇게 반가울 줄은 몰랐어요.',
        en: "I've never been so glad to see runway lights.",
        ja: '滑走路の灯りが、あんなにうれしいとは。',
      },
      {
        ko: '구름 속에서 말씀이 없으셔서 저도 조용히 있었어요.',
        en: 'You went quiet in the clouds, Captain, so I did, too.',
        ja: '雲の中で機長が黙ったので、私も黙っていました。',
      },
      {
        ko: '그런 날씨를 뚫고 왔으니, 따뜻한 수프가 필요해요.',
        en: 'Flying in that calls for a bowl of hot soup.',
        ja: 'あんな天気の後は、温かいスープが必要です。',
      },
    ],
    LIFR: [
      {
        ko: '살아서 돌아왔네요! 땅이 이렇게 좋은 줄 몰랐어요.',
        en: "We made it back alive! I'd forgotten how nice the ground is.",
        ja: '生きて帰れましたね！地面って、こんなにいいものでしたか。',
      },
      {
        ko: '날개 끝도 안 보이던데요. 아직 붙어 있는지 보고 올게요.',
        en: "I couldn't see the wingtips. I'll check they're still there.",
        ja: '翼の端も見えませんでした。まだ付いているか見てきます。',
      },
      {
        ko: '무릎이 아직 떨려요. 잠깐만 앉아 있을게요.',
        en: 'My knees are still shaking. Let me sit down for a moment.',
        ja: 'まだ膝が震えています。少し座らせてください。',
      },
      {
        ko: '기장님 아니었으면 저 아직 구름 속에 있었을 거예요.',
        en: "Without you I'd still be up in that soup, Captain.",
        ja: '機長がいなければ、私はまだあの雲の中です。',
      },
      {
        ko: '방금 집에 전화했어요. 그냥 목소리가 듣고 싶어서요.',
        en: 'I just called home. No reason. I wanted to hear a voice.',
        ja: '今、家に電話しました。ただ声が聞きたくて。',
      },
    ],
  },
  CONDITIONAL: [
    {
      condition: hasWreckedAircraft,
      lines: [
        {
          ko: '기장님, 정말 괜찮으세요? 어디 안 다치셨어요?',
          en: "Captain, are you sure you're all right? Nothing broken?",
          ja: '機長、本当に大丈夫ですか？お怪我は？',
        },
        {
          ko: '비행기는 고치면 돼요. 기장님이 무사하시면 됐어요.',
          en: "Airplanes can be fixed. What counts is that you're safe.",
          ja: '飛行機は直せます。機長が無事なら、それでいいんです。',
        },
        {
          ko: '오늘은 쉬시는 게 어때요? 보고서는 제가 쓸게요.',
          en: "Why not rest today, Captain? I'll write the report.",
          ja: '今日は休みませんか？報告書は私が書きます。',
        },
        {
          ko: '그 소리가 아직 귀에 남아 있어요. 기장님은 좀 어떠세요?',
          en: 'I can still hear that noise. How are you holding up, Captain?',
          ja: 'あの音がまだ耳に残っています。機長は大丈夫ですか？',
        },
      ],
    },
    {
      condition: hasLandedHard,
      lines: [
        {
          ko: '지난번 착륙은 허리가 먼저 알아챘어요.',
          en: 'My back noticed that last landing before I did.',
          ja: '前回の着陸、腰が先に気づきました。',
        },
        {
          ko: '그 착륙 뒤에 보니, 커피가 컵에만 없더라고요.',
          en: 'After that touchdown, my coffee was everywhere but the cup.',
          ja: 'あの接地の後、コーヒーはカップの外に全部ありました。',
        },
        {
          ko: '활주로가 좀 딱딱했던 걸로 해 두죠, 기장님.',
          en: "Let's just say the runway was harder than usual, Captain.",
          ja: '滑走路がいつもより硬かった、ということにしましょう、機長。',
        },
        {
          ko: '다음엔 조금만 더 살살 내려 볼까요?',
          en: 'Shall we try the next landing a little more gently?',
          ja: '次はもう少しだけ、そっと降りてみましょうか。',
        },
      ],
    },
    {
      condition: hasLandedSmoothly,
      lines: [
        {
          ko: '지난번 착륙, 언제 닿았는지도 몰랐어요!',
          en: 'I never felt us touch down last time. Beautiful, Captain.',
          ja: '前回の着陸、いつ接地したか分かりませんでした！',
        },
        {
          ko: '그 착륙, 비행 일지에 별표 그려 뒀어요.',
          en: 'I drew a little star next to that landing in the logbook.',
          ja: 'あの着陸、飛行日誌に星印をつけておきました。',
        },
        {
          ko: '그렇게 내리시니 커피가 한 방울도 안 흘렀어요.',
          en: 'Not a drop of coffee spilled on that landing. I checked.',
          ja: 'あの着陸、コーヒーが一滴もこぼれませんでした。',
        },
        {
          ko: '저도 언젠가 기장님처럼 내리고 싶어요.',
          en: 'One day I want to land the way you do, Captain.',
          ja: 'いつか機長みたいに着陸したいです。',
        },
      ],
    },
    {
      condition: hasFlownFar,
      lines: [
        {
          ko: '긴 하루였어요. 등이 의자 모양이 됐습니다.',
          en: "Long day, Captain. I think I'm shaped like the seat now.",
          ja: '長い一日でしたね。背中が座席の形になりました。',
        },
        {
          ko: '그 거리를 한 번에 오다니, 우리 좀 대단한데요?',
          en: "All that way in one go! We're rather good at this.",
          ja: 'あの距離を一気に飛ぶなんて、私たち、なかなかですよね。',
        },
        {
          ko: '연료계를 그렇게 오래 본 건 처음이에요.',
          en: "I've never watched a fuel gauge for that long before.",
          ja: '燃料計をあんなに長く見つめたのは初めてです。',
        },
        {
          ko: '먼 길이었죠. 다리 좀 펴고 오세요, 기장님.',
          en: 'That was a long one. Go and stretch your legs, Captain.',
          ja: '長旅でしたね。少し足を伸ばしましょう、機長。',
        },
      ],
    },
    {
      condition: hasFlownInBadWeather,
      lines: [
        {
          ko: '그 구름을 빠져나오고서야 숨을 쉬었어요.',
          en: 'I think I only started breathing when we left those clouds.',
          ja: 'あの雲を抜けて、やっと息ができました。',
        },
        {
          ko: '지난번 같은 날씨는 다시 안 만났으면 좋겠네요.',
          en: "I'd be happy never to meet that weather again.",
          ja: 'あの天気には、もう会いたくないですね。',
        },
        {
          ko: '그 날씨에 무사히 내려서 다행이에요. 기장님 덕분입니다.',
          en: 'We got down safely in that. All thanks to you, Captain.',
          ja: 'あの天気で無事に降りられて、ほっとしました。機長のおかげです。',
        },
        {
          ko: '어깨 힘이 이제야 풀리네요. 대단한 날씨였어요.',
          en: 'My shoulders are only now coming down. What weather!',
          ja: 'やっと肩の力が抜けました。すごい天気でしたね。',
        },
      ],
    },
  ],
} satisfies DialogueSet;
