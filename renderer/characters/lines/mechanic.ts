/** What the company's own mechanic says at the hub, and what the local mechanic says at any other airport. */
import type { DialogueSet } from '../chooseDialogueLine.ts';
import { hasFlownFar, hasFlownInBadWeather, hasLandedHard, hasLandedSmoothly, hasWreckedAircraft } from './lastFlight.ts';

export const MECHANIC_DIALOGUES = {
  IDLE: [
    {
      ko: '엔진 소리가 좋네요. 사람 마음도 이렇게 들리면 좋을 텐데.',
      en: 'The engine sounds happy. Wish people were as easy to read.',
      ja: 'エンジンの音がいいですね。人の心もこう聞こえたら。',
    },
    {
      ko: '부품값이 또 올랐어요. 볼트 하나가 제 점심값이에요.',
      en: 'Parts went up again. One bolt now costs as much as my lunch.',
      ja: 'また部品が値上がりです。ボルト一本が私の昼食代ですよ。',
    },
    {
      ko: '타이어가 평소보다 빨리 닳아요. 짚이는 데 있으세요?',
      en: 'The tires are wearing fast. Any idea why?',
      ja: 'タイヤの減りが早いですね。心当たりは？',
    },
    {
      ko: '살살 다뤄 주시면 비행기도 오래 버텨요.',
      en: 'Treat a plane gently and it will fly for years.',
      ja: 'やさしく扱えば、飛行機は長持ちします。',
    },
    {
      ko: '격납고 바닥 닦아 놨어요. 신발 털고 들어오세요.',
      en: 'I just mopped the hangar. Wipe your feet, please.',
      ja: '格納庫の床を磨いたところです。靴の泥を落としてくださいね。',
    },
    {
      ko: '오일을 갈았습니다. 새 오일은 꿀 색이에요.',
      en: 'Fresh oil in. It looks just like honey.',
      ja: 'オイルを替えました。新しいオイルは蜂蜜の色です。',
    },
    {
      ko: '작은 소리도 말해 주세요. 큰 소리가 되기 전에요.',
      en: 'Tell me about the small noises, before they become big ones.',
      ja: '小さな音も教えてください。大きな音になる前に。',
    },
    {
      ko: '렌치가 하나 비어요. 찾을 때까지 아무도 못 나가요.',
      en: "One wrench is missing. Nobody leaves until it's found.",
      ja: 'レンチが一本足りません。見つかるまで誰も出られませんよ。',
    },
    {
      ko: '브레이크 패드는 아직 괜찮아요. 아직은요.',
      en: 'The brake pads are fine. For now.',
      ja: 'ブレーキパッドはまだ大丈夫です。まだ、ですが。',
    },
    {
      ko: '착륙 충격은 전부 랜딩기어가 받아요. 아껴 주세요.',
      en: 'The landing gear takes every bump for you. Be kind to it.',
      ja: '着陸の衝撃は全部、脚が受けています。大事にしてください。',
    },
    {
      ko: '중고 부품도 잘 고르면 새것 같아요. 제가 고르면요.',
      en: "A used part can be as good as new. If I'm the one picking.",
      ja: '中古部品も、選べば新品同様です。選ぶのが私なら。',
    },
    {
      ko: '바퀴에 풀이 끼어 있던데, 어디 다녀오셨어요?',
      en: 'There was grass in the wheels. Where exactly have you been?',
      ja: '車輪に草が挟まっていました。どこへ行ってきたんですか？',
    },
    {
      ko: '배터리 충전 끝. 이제 비행기가 저보다 기운이 넘쳐요.',
      en: 'Batteries charged. Now the planes have more energy than me.',
      ja: 'バッテリー充電完了。飛行機のほうが私より元気です。',
    },
    {
      ko: '엔진은 천천히 데워 주세요. 저도 아침엔 그래요.',
      en: "Let the engines warm up slowly. I'm the same in the morning.",
      ja: 'エンジンの暖機は、ゆっくりと。私も朝はそうです。',
    },
    {
      ko: '격납고 지붕 새던 곳, 막았어요. 양동이는 기념품이에요.',
      en: 'Fixed the leak in the hangar roof. I kept the bucket.',
      ja: '格納庫の雨漏り、直しました。バケツは記念に取ってあります。',
    },
    {
      ko: '나사 하나까지 다 세어 놨습니다.',
      en: 'Every last screw is counted and where it belongs.',
      ja: 'ネジ一本まで、数が合っています。',
    },
    {
      ko: '점검표에 표시가 많을수록 잠이 잘 와요.',
      en: 'The more boxes I tick, the better I sleep.',
      ja: '点検表に印が増えるほど、よく眠れます。',
    },
    {
      ko: '스로틀을 확 밀지 마세요. 엔진도 놀라요.',
      en: 'Easy on the throttle, please. Engines startle, too.',
      ja: 'スロットルは急に動かさないで。エンジンも驚きます。',
    },
    {
      ko: '도장이 조금 벗겨졌네요. 햇볕 탓일까요, 새 탓일까요.',
      en: 'The paint is chipping a little. Sun or birds, I wonder.',
      ja: '塗装が少し剥げています。日差しのせいか、鳥のせいか。',
    },
    {
      ko: '정비는 미리 할수록 싸요. 믿어 보세요.',
      en: 'Maintenance is cheapest before you need it. Trust me.',
      ja: '整備は早めが一番安いんです。信じてください。',
    },
    {
      ko: '연료 필터가 깨끗해요. 이런 게 제 낙이죠.',
      en: "Clean fuel filters. It's the small things that make my day.",
      ja: '燃料フィルターがきれいです。こういうのが楽しみなんです。',
    },
    {
      ko: '부품은 비싸고 배송은 느려요. 그래서 잔소리하는 거예요.',
      en: "Parts cost a lot and take days to arrive. That's why I nag.",
      ja: '部品は高いし、届くのも遅い。だから口うるさいんです。',
    },
    {
      ko: '비행기가 돌아와 있으면 격납고가 집 같아요.',
      en: 'With the planes in, the hangar feels like home.',
      ja: '飛行機が帰っていると、格納庫が家みたいです。',
    },
  ],
  CLICK: [
    {
      ko: '악수는 나중에요. 손이 기름투성이라서요.',
      en: "No handshake, sorry. I'm all grease.",
      ja: '握手はあとで。手が油だらけなので。',
    },
    {
      ko: '야근이요? 비행기가 먼저 시작했어요.',
      en: 'Overtime? The plane started it.',
      ja: '残業ですか？先に始めたのは飛行機です。',
    },
    {
      ko: '월급날 기억하시죠, 대표님? 저는 기억해요.',
      en: 'You remember payday, right, boss? I do.',
      ja: '給料日、覚えてますよね、社長？私は覚えてます。',
    },
    { ko: '거기 밟지 마세요! 아, 늦었네요.', en: "Don't step there! Oh. Too late.", ja: 'そこ、踏まないで！あ、遅かった。' },
    {
      ko: '그 렌치 좀 건네주실래요? 아니, 그 옆에 거요.',
      en: 'Could you pass me that wrench? No, the one next to it.',
      ja: 'そのレンチを取ってもらえますか？いえ、その隣の。',
    },
    {
      ko: '얼굴에 뭐 묻었어요? 기름이에요. 이제 안 지워져요.',
      en: "Something on my face? That's grease. It lives there now.",
      ja: '顔に何か？油です。もう取れません。',
    },
    {
      ko: '조금만요. 이 볼트랑 아직 얘기가 안 끝났어요.',
      en: "One minute. This bolt and I aren't done talking.",
      ja: 'もう少し。このボルトとまだ話がついてません。',
    },
    {
      ko: '제 커피 못 보셨어요? 오일 옆에 뒀는데… 어느 컵이더라.',
      en: 'Seen my coffee? I left it by the oil. Now, which cup was it?',
      ja: '私のコーヒー、見ませんでした？オイルの隣に置いたはずが。',
    },
    {
      ko: '기름 냄새요? 저한텐 향수예요.',
      en: "That smell? Grease. To me it's perfume.",
      ja: 'この匂い？油です。私には香水ですよ。',
    },
    {
      ko: '한가하시면 대표님도 환영이에요. 걸레는 저기요.',
      en: "Got a free hand, boss? I've got a free rag.",
      ja: '手が空いているなら社長も歓迎です。雑巾はあちら。',
    },
    {
      ko: '제때 받는 월급이 최고의 윤활유죠.',
      en: 'Pay on time is the best lubricant there is.',
      ja: '期日どおりの給料が、一番の潤滑油です。',
    },
    {
      ko: '비행기 밑에서 낮잠 잔 적 없어요. 오늘은요.',
      en: 'I never nap under the planes. Not today, anyway.',
      ja: '飛行機の下で昼寝？してませんよ。今日は。',
    },
  ],
  CONDITIONAL: [
    {
      condition: hasWreckedAircraft,
      lines: [
        {
          ko: '이게… 비행기였던 거죠? 대체 무슨 일이 있었어요?',
          en: 'This was an airplane, right? What on earth happened?',
          ja: 'これ、飛行機でしたよね？一体何があったんですか？',
        },
        {
          ko: '쇠가 이렇게 휘는 건 처음 봤어요.',
          en: "I've never seen metal bend that way. Ever.",
          ja: '金属がこんなふうに曲がるのは初めて見ました。',
        },
        {
          ko: '대표님은 괜찮으시죠? 다행이네요. 비행기는 안 괜찮아요.',
          en: "You're all right, boss? Good. The plane isn't.",
          ja: '社長はご無事ですね？よかった。飛行機は無事じゃありません。',
        },
        {
          ko: '망가진 부품을 적다가 종이가 모자랐어요.',
          en: 'I ran out of paper listing the broken parts.',
          ja: '壊れた部品を書き出したら、紙が足りなくなりました。',
        },
        {
          ko: '고칠 수 있어요. 조금만 울고 시작할게요.',
          en: "I can fix it. I'll start as soon as I've stopped crying.",
          ja: '直せます。少し泣いたら始めますね。',
        },
      ],
    },
    {
      condition: ({ maintenance }) =>
        !!maintenance && maintenance.hobbsHours - maintenance.lastMaintenanceAt >= 0.85 * maintenance.maintenanceIntervalHours,
      lines: [
        {
          ko: '정비 때가 다 됐어요. 미루지 마세요, 대표님.',
          en: "Maintenance is nearly due. Don't put it off, boss.",
          ja: 'そろそろ整備の時期です。先延ばしにしないでくださいね、社長。',
        },
        {
          ko: '정비까지 얼마 안 남은 기체가 있어요.',
          en: 'One aircraft has only a few hours left before maintenance.',
          ja: '整備までの残り時間が少ない機体があります。',
        },
        {
          ko: '점검 때가 가까워요. 다음 비행 전에 저한테 맡기세요.',
          en: 'A check is coming up. Leave it with me before you fly?',
          ja: '整備の時期が近いです。次に飛ぶ前に預けませんか？',
        },
        {
          ko: '공구는 벌써 꺼내 놨어요. 정비만 맡겨 주세요.',
          en: 'My tools are out already. Just send me the plane.',
          ja: '工具はもう出してあります。あとは機体を預けるだけです。',
        },
        {
          ko: '정비 수첩에 빨간 동그라미가 생겼어요. 곧이에요.',
          en: "There's a red circle in my maintenance book. It's soon.",
          ja: '整備手帳に赤丸がつきました。もうすぐです。',
        },
      ],
    },
    {
      condition: hasLandedHard,
      lines: [
        {
          ko: '착륙은 조금만 살살 부탁드려요. 정말로요.',
          en: "Softer landings, please. I'm begging you.",
          ja: '着陸はもう少しそっとお願いします。本当に。',
        },
        {
          ko: '완충기가 비명을 질렀대요. 활주로랑 싸우셨어요?',
          en: 'The shocks took a beating. Did you fight the runway?',
          ja: '緩衝装置が悲鳴を上げています。滑走路と、けんかでも？',
        },
        {
          ko: '그 착륙 소리, 여기까지 들린 것 같아요.',
          en: 'I think I heard that landing from here. Gently, please?',
          ja: 'あの着陸、ここまで聞こえた気がします。',
        },
        {
          ko: '바퀴는 바닥에 놓는 거예요. 던지는 게 아니라요.',
          en: "You set the wheels down, boss. You don't drop them.",
          ja: '車輪は置くものです。落とすのではなく。',
        },
        {
          ko: '거친 착륙은 타이어를 먹고, 타이어는 돈을 먹어요.',
          en: 'Hard landings eat tires. And tires eat money.',
          ja: '乱暴な着陸はタイヤを食べます。タイヤはお金を食べます。',
        },
      ],
    },
    {
      condition: hasFlownInBadWeather,
      lines: [
        {
          ko: '그런 날씨에 다녀왔으니 구석구석 볼게요.',
          en: 'After weather like that, I check every corner.',
          ja: 'あの悪天候の後ですから、隅々まで点検します。',
        },
        {
          ko: '습기 찬 데가 없는지 보고 있어요. 그 날씨였으니까요.',
          en: "I'm checking for damp. That weather gets in everywhere.",
          ja: '湿気が入っていないか見ています。あの天気でしたから。',
        },
        {
          ko: '그 구름을 뚫고 오셨다고요? 안테나부터 볼게요.',
          en: 'You flew through that? Let me start with the antennas.',
          ja: 'あの雲の中を？まずアンテナから見ますね。',
        },
        {
          ko: '날개에 얼음 붙었던 자국은 없네요. 다행이에요.',
          en: 'No traces of ice on the wings. We were lucky.',
          ja: '翼に着氷の跡はありません。よかった。',
        },
        {
          ko: '궂은 날씨 뒤엔 점검이 두 배, 커피도 두 배예요.',
          en: 'Bad weather means twice the checks and twice the coffee.',
          ja: '悪天候の後は点検も二倍、コーヒーも二倍です。',
        },
      ],
    },
    {
      condition: hasFlownFar,
      lines: [
        {
          ko: '멀리 다녀왔네요. 엔진도 좀 쉬게 해 주세요.',
          en: 'That was a long way. Let the engines rest a little.',
          ja: '遠くまで飛びましたね。エンジンも休ませてください。',
        },
        {
          ko: '오래 날았으니 오일부터 볼게요.',
          en: 'After a flight that long, I look at the oil first.',
          ja: '長く飛んだので、まずオイルを見ますね。',
        },
        {
          ko: '먼 길 다녀온 비행기는 잘 씻겨 줘야 해요.',
          en: 'A plane that has come so far deserves a good wash.',
          ja: '遠くから帰った飛行機は、ちゃんと洗ってあげないと。',
        },
        {
          ko: '항속거리를 꽤 쓰셨네요. 연료 계통을 점검할게요.',
          en: "You used a good part of its range. I'll check the fuel lines.",
          ja: '航続距離をかなり使いましたね。燃料系統を点検します。',
        },
        {
          ko: '앞유리에 온 동네 벌레가 다 붙어 있어요. 멀리도 가셨네요.',
          en: 'Bugs from all over on that windshield. You did go far.',
          ja: '風防にいろんな土地の虫が。遠くまで行きましたね。',
        },
      ],
    },
    {
      condition: hasLandedSmoothly,
      lines: [
        {
          ko: '지난 착륙, 정말 부드러웠어요. 제 일이 줄었네요!',
          en: 'That last landing was pure silk. Less work for me!',
          ja: '前回の着陸、見事でした。私の仕事が減ります！',
        },
        {
          ko: '타이어가 새것 같아요. 착륙 솜씨 덕분이에요.',
          en: "The tires look new. That's your landing, boss.",
          ja: 'タイヤが新品みたいです。着陸の腕のおかげですね。',
        },
        {
          ko: '랜딩기어가 고맙다고 전해 달래요.',
          en: 'The landing gear asked me to say thank you.',
          ja: '着陸装置から、お礼を伝えてほしいと頼まれました。',
        },
        {
          ko: '이렇게만 내려 주시면 일찍 퇴근하겠는데요?',
          en: "Keep landing like that and I'll be home early.",
          ja: 'この調子で降りてくれたら、早く帰れそうです。',
        },
        {
          ko: '살펴봤는데 고칠 데가 없어요. 멋진 착륙이었어요.',
          en: 'I looked it over and found nothing to fix. What a landing.',
          ja: '点検しましたが、直す所がありません。いい着陸でした。',
        },
      ],
    },
  ],
} satisfies DialogueSet;

export const GENERAL_MECHANIC_DIALOGUES = {
  IDLE: [
    {
      ko: '어서 오세요. 기체는 저희가 잘 봐 드릴게요.',
      en: "Welcome. We'll take good care of your aircraft.",
      ja: 'いらっしゃいませ。機体はしっかりお預かりします。',
    },
    {
      ko: '정비가 필요하시면 편하게 말씀하세요.',
      en: 'If you need any maintenance, just ask.',
      ja: '整備が必要でしたら、お気軽にどうぞ。',
    },
    { ko: '연료는 가득 채워 드릴까요?', en: 'Shall we fill the tanks for you?', ja: '燃料は満タンにしましょうか？' },
    {
      ko: '멀리서 오셨나 봐요. 어디서 출발하셨어요?',
      en: "You look like you've come far. Where did you start?",
      ja: '遠くからいらしたようですね。どちらから？',
    },
    {
      ko: '출발 전에 타이어 한번 보시는 게 좋아요.',
      en: 'Have a look at your tires before you go.',
      ja: '出発前にタイヤをご確認ください。',
    },
    {
      ko: '관리를 잘하셨네요. 기체가 깨끗해요.',
      en: 'You keep a tidy aircraft. I like that.',
      ja: '手入れの行き届いた機体ですね。',
    },
    {
      ko: '바람이 세지면 기체를 묶어 드릴게요.',
      en: "If the wind picks up, I'll tie your aircraft down.",
      ja: '風が強くなったら、係留しておきますね。',
    },
    {
      ko: '오일은 확인하셨나요? 저희가 봐 드려도 됩니다.',
      en: 'Have you checked the oil? We can do it for you.',
      ja: 'オイルは確認されましたか？こちらで見ることもできます。',
    },
    {
      ko: '날씨 확인하셨어요? 이 동네는 금방 바뀌어요.',
      en: 'Checked the weather? It changes quickly around here.',
      ja: '天気は確認されましたか？この辺りは変わりやすいんです。',
    },
    {
      ko: '격납고에서 잠시 쉬었다 가셔도 됩니다.',
      en: "You're welcome to rest in the hangar for a while.",
      ja: '格納庫で少しお休みください。',
    },
    {
      ko: '공구가 필요하시면 빌려 드립니다. 꼭 돌려주시고요.',
      en: 'Need a tool? You may borrow one. Do bring it back.',
      ja: '工具が必要ならお貸しします。返してくださいね。',
    },
    {
      ko: '조심히 가시고, 다음에도 들러 주세요.',
      en: 'Safe travels, and come see us again.',
      ja: 'お気をつけて。またお立ち寄りください。',
    },
  ],
  CLICK: [
    {
      ko: '네, 기체 어디가 안 좋은가요?',
      en: 'Yes? Is something the matter with your aircraft?',
      ja: 'はい、機体のどこか具合が悪いですか？',
    },
    { ko: '잠시만요, 장갑 좀 벗고요.', en: 'One moment, let me get these gloves off.', ja: '少々お待ちを。手袋を外しますので。' },
    {
      ko: '다른 회사 비행기를 보는 게 이 일의 재미죠.',
      en: "Seeing other people's planes is the best part of this job.",
      ja: 'よその飛行機を見られるのが、この仕事の楽しみです。',
    },
    {
      ko: '봐 드리는 건 무료예요. 한숨도 무료고요.',
      en: 'Looking is free. So is the sigh that follows.',
      ja: '見るだけなら無料です。ため息も無料です。',
    },
    {
      ko: '이 격납고엔 부엉이가 살아요. 야간 근무 담당이죠.',
      en: 'An owl lives in this hangar. It works the night shift.',
      ja: 'この格納庫にはフクロウがいます。夜の当番です。',
    },
    {
      ko: '바퀴 고임목은 제가 빼 드릴게요. 잊기 쉽거든요.',
      en: "I'll pull the chocks for you. People forget.",
      ja: '輪止めは私が外します。忘れやすいので。',
    },
    {
      ko: '그쪽 회사 비행기는 소리가 좋네요.',
      en: "Your company's planes sound good. Somebody cares.",
      ja: 'そちらの会社の機体は音がいいですね。',
    },
    {
      ko: '영수증 필요하시죠? 기름 안 묻은 걸로 찾아볼게요.',
      en: "You'll want a receipt. I'll find one without grease on it.",
      ja: '領収書ですね。油のついていないのを探します。',
    },
    {
      ko: '그쪽 회사엔 정비사가 몇 명 있어요?',
      en: 'How many mechanics does your company have?',
      ja: 'そちらの会社には整備士が何人いるんですか？',
    },
    {
      ko: '혹시 사람 안 구하세요? 저 일 잘해요.',
      en: "You wouldn't be hiring, would you? I'm good at this.",
      ja: 'ひょっとして、人を募集していませんか？腕はいいですよ。',
    },
  ],
} satisfies DialogueSet;
