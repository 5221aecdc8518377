/** What employees say about themselves in English and Japanese, by their id. The Korean texts are in the catalogue. */

type Introduction = { readonly en: string; readonly ja: string };

const pilots: Readonly<Record<string, Introduction>> = {
  PLT001: {
    en: 'They said I look too happy in my license photo and offered to take it again. I declined.',
    ja: 'ライセンスの写真が嬉しそうすぎると、撮り直しを勧められました。お断りしました。',
  },
  PLT002: {
    en: "My home runway was a beach that only existed at low tide. That's why I'm never late.",
    ja: '故郷の滑走路は、干潮のときだけ現れる砂浜でした。だから時間には正確です。',
  },
  PLT003: { en: "Night flights? I'll take them. The moon is on my side.", ja: '夜間飛行？私にください。月は私の味方ですから。' },
  PLT004: {
    en: "A hundred and eighty passengers, six coffees, zero minutes late. That's today's plan.",
    ja: '乗客百八十名、コーヒー六杯、遅延ゼロ分。今日の目標です。',
  },
  PLT005: {
    en: 'I carried mail from island to island. They say my chatter always arrived before the letters.',
    ja: '島から島へ郵便を運んでいました。手紙より先に、いつも私のおしゃべりが届いたそうです。',
  },
  PLT006: {
    en: 'My call sign became my name. You only have to say it once. You only have to say it once.',
    ja: 'コールサインがそのまま名前になりました。一度で聞こえますよ。一度で聞こえますよ。',
  },
  PLT007: {
    en: 'When there are sheep on the runway, I go around. They were there first.',
    ja: '滑走路に羊がいたら、もう一周します。羊のほうが先に来ていましたから。',
  },
  PLT008: {
    en: 'I set four alarms and get up before the first one rings. With a name like mine, you have to.',
    ja: '目覚ましを四つかけて、最初のが鳴る前に起きます。名前負けはできませんから。',
  },
  PLT009: {
    en: 'In an Alpine valley the wind starts the song. I only add the harmony.',
    ja: 'アルプスの谷では、風が先に歌い出します。私はハーモニーを添えるだけです。',
  },
  PLT010: {
    en: "The quieter the VIP, the happier the VIP. I'm the quiet type myself. … That's all.",
    ja: 'VIPのお客様は、静かなほどご満足の証。私も無口なほうです。……以上です。',
  },
  PLT011: {
    en: 'Born on a rainy day, first solo on a rainy day. Around clear skies I am still a little shy.',
    ja: '雨の日に生まれ、雨の日に初めて単独で飛びました。晴れた空には、まだ少し人見知りします。',
  },
  PLT012: {
    en: 'My birthday is on Christmas: one present too few, every year of my life. So yes, I count the boxes.',
    ja: '誕生日がクリスマスなので、贈り物がずっと一つ足りない人生でした。だから箱の数には敏感です。',
  },
  PLT013: {
    en: 'I stayed up all night rewriting my cabin announcement. If one passenger takes out an earphone, it worked.',
    ja: '機内アナウンスの原稿を、一晩かけて書き直しました。一人でもイヤホンを外してくれたら成功です。',
  },
  PLT014: {
    en: "After landing I head for the local market. Don't be surprised if my flight bag smells of cardamom.",
    ja: '着いたらまず、その町の市場へ。フライトバッグからカルダモンの香りがしても驚かないでください。',
  },
  PLT015: {
    en: 'Short name, short takeoff run. Now have a look at my rate of climb.',
    ja: '名前も短い、離陸滑走も短い。あとは上昇率をご覧ください。',
  },
  PLT016: {
    en: 'I used to drop water on bushfires. Ordinary turbulence feels like a massage chair.',
    ja: '山火事に水を撒いていた人間ですから。たいていの乱気流は、マッサージチェアくらいに感じます。',
  },
  PLT017: {
    en: 'When a passenger asks “Already?” on the way out, that flight gets full marks.',
    ja: '降りるお客様に「もう？」と言われたら、その日のフライトは満点です。',
  },
  PLT018: {
    en: 'In Hawaii you learn hula first and flying second. Stiff fingers ruin both.',
    ja: 'ハワイではフラを先に、飛行はその次に習います。指先に力が入ると、どちらも台無しですから。',
  },
  PLT019: {
    en: "I'll put the nosewheel right on the centerline. Care to bet a coffee on it?",
    ja: 'センターラインの上に、前輪の跡だけを残してみせます。コーヒー、賭けますか？',
  },
  PLT020: {
    en: 'Nobody was using the sky at three in the morning, so I rented the whole thing.',
    ja: '午前三時の空は、誰も使っていないんです。だから私が丸ごと借りています。',
  },
  PLT021: { en: "Late? We can't be. I'm not on board yet.", ja: '遅れてる？まだ私が乗る前でしょ。' },
  PLT022: {
    en: "In a snowstorm I trust only my instruments. People … I'm still making up my mind.",
    ja: '吹雪の中では計器だけを信じます。人は……もう少し様子を見てから。',
  },
  PLT023: {
    en: "Volcanic ash, gales, passengers who won't get off because of the northern lights. My hardest moments, easiest first.",
    ja: '火山灰、強風、オーロラを見たまま降りないお客様。これまでの難関を、易しい順に並べました。',
  },
  PLT024: {
    en: 'Even four hundred tons will dance if the beat is right. And one, two, rotate!',
    ja: '四百トンだって、リズムさえ合えば踊ります。さあ、ワン、ツー、ローテート！',
  },
  PLT025: {
    en: 'I grew up in a village at four thousand meters. I learned what oxygen masks are for at my job interview.',
    ja: '標高四千メートルの村で育ちました。酸素マスクが何のためにあるのか、面接の日に初めて知りました。',
  },
  PLT026: {
    en: 'I began in gliders. Tell me to save fuel and I get the urge to switch off the engine. I will resist.',
    ja: 'グライダー出身なので、燃料を節約と言われるとエンジンを切りたくなります。我慢します。',
  },
  PLT027: {
    en: 'My uncle drives a bus, my brother a taxi, I fly. I am the only one at home who never complains about traffic.',
    ja: '叔父はバス、兄はタクシー、私は飛行機。家族で渋滞の愚痴を言わないのは私だけです。',
  },
  PLT028: {
    en: 'I crossed a junction with hundreds of scooters every day. You call this airspace busy? It looks empty to me.',
    ja: '何百台ものバイクが絡み合う交差点を毎日渡っていました。空港上空が混雑？私にはがら空きに見えます。',
  },
  PLT029: {
    en: 'In Patagonia we hold on to our hats when the wind blows, and get nervous when it does not.',
    ja: 'パタゴニアの人間は、風が吹けば帽子を押さえ、吹かなければ不安になります。',
  },
  PLT030: { en: 'Lands on lakes. Lands on ice. Says little.', ja: '湖に降りる。氷にも降りる。口数は少ない。' },
  PLT031: {
    en: 'Pyramids on the left or on the right? I wondered for ten years. The answer is a round trip.',
    ja: 'ピラミッドを左の窓に見せるか、右の窓に見せるか。十年悩みましたが、答えは往復でした。',
  },
  PLT032: {
    en: "Grew up with more sea wind than the gulls. Cargo or folks, I'll bring 'em over just as they are.",
    ja: 'カモメよりようけ海風に当たって育ちましたわ。荷物でも人でも、そのまんまお届けしますで。',
  },
  PLT033: {
    en: 'On the steppe there are no roads, so nobody can lose their way. The sky turned out to be the same.',
    ja: '草原には道がないので、迷うこともありません。空に上がってみたら、同じでした。',
  },
  PLT034: {
    en: 'The runway in the fjord is eight hundred meters long. What it lacks I made up with practice, not courage.',
    ja: 'フィヨルドの奥の滑走路は八百メートルだけ。足りない分は、勇気ではなく練習で埋めました。',
  },
  PLT035: {
    en: 'The last line of my checklist says “smile”. When the captain smiles, so does the cabin.',
    ja: 'チェックリストの最後の行に「笑う」と書いてあります。機長が笑えば、客室も笑います。',
  },
  PLT036: {
    en: 'I have carried racehorses, and I have carried cellos. The fussiest guests, by far, were roses.',
    ja: '競走馬も運んだし、チェロも運んだよ。いちばん気難しいお客は、何といっても薔薇だったね。',
  },
  PLT037: {
    en: 'I know thirty-seven runways that are on no map. At every one of them somebody stood waving.',
    ja: '地図にない滑走路を三十七本知っています。どこも、誰かが手を振って待っていた場所です。',
  },
  PLT038: {
    en: 'Through the fog, over the mountain, then coffee. In any other order, the coffee has no taste.',
    ja: '霧を抜け、山を越え、それからコーヒー。順番を変えると、味がしません。',
  },
  PLT039: {
    en: 'In chess I think three moves ahead, in the air three airports. Relax, I never call checkmate.',
    ja: 'チェスは三手先、飛行は三空港先。チェックメイトとは言いませんから、ご安心を。',
  },
  PLT040: {
    en: 'I have only ever landed on lakes. When nothing splashes, I still miss something.',
    ja: '湖にしか降りたことがなくて。着陸しても水しぶきが上がらないと、まだ少し物足りません。',
  },
};

const mechanics: Readonly<Record<string, Introduction>> = {
  MEC001: {
    en: 'Start it up and let me listen for three seconds. The engine will tell me where it hurts.',
    ja: 'エンジンをかけて、三秒だけ聞かせてください。どこが痛いかは、エンジンが先に教えてくれます。',
  },
  MEC002: {
    en: 'Buying a used one? Read the first page of the log. The first owner gives an aircraft its character.',
    ja: '中古機を買うなら、整備日誌の最初のページを。飛行機の性格は、最初の持ち主が作りますから。',
  },
  MEC003: {
    en: 'Every propeller blade has a nickname. Mix them up and they sulk.',
    ja: 'プロペラの羽根には、一枚ずつあだ名があります。呼び間違えるとすねるので、ご注意を。',
  },
  MEC004: {
    en: 'A screw left over makes most people nervous. I know which aircraft it belongs to.',
    ja: '組み立ててネジが余ると不安になるそうですが、私はそのネジがどの飛行機のものかも分かります。',
  },
  MEC005: {
    en: 'Tools go back where they were, in the order they were used. Greetings come after that. Pleased to meet you.',
    ja: '工具は使った順に、元の場所へ。挨拶はその次です。はじめまして。',
  },
  MEC006: {
    en: 'I told a date I prefer engine oil to perfume. It was over in ten minutes. No regrets.',
    ja: '香水よりエンジンオイルの匂いが好きと言ったら、お見合いが10分で終わりました。後悔はありません。',
  },
  MEC007: {
    en: 'I grew up mending generators where the lights kept going out. “No spare parts” is no excuse.',
    ja: '停電の多い町で、発電機を直しながら育ちました。「部品がない」は言い訳に入りません。',
  },
  MEC008: {
    en: 'My height? They hired me because nobody else fits under the cowling up to the shoulders.',
    ja: '身長ですか？エンジンのカウリングに肩まで入れるのが私だけだから、採用されたんですけど？',
  },
  MEC009: {
    en: 'I learned my trade in a hangar at minus forty. I nearly cried when I saw you have heating.',
    ja: 'マイナス四十度の格納庫で仕事を覚えました。ここに暖房があるのを見て、泣きそうになりましたよ。',
  },
  MEC010: {
    en: 'Full marks at karaoke, full marks at maintenance! The wrench is my microphone, so hands off.',
    ja: 'カラオケ百点、整備も百点！レンチのマイクは私のなので、持っていかないでくださいね。',
  },
  MEC011: {
    en: 'A machine is like a chest of drawers. Open it in order and it behaves. Otherwise everything comes out.',
    ja: '機械は引き出しに似ています。順番に開ければおとなしく、適当に開けるとガラガラと崩れます。',
  },
  MEC012: {
    en: 'Ten minutes will do. From the eleventh on, the coffee is on me.',
    ja: '10分あれば大丈夫。11分目からは、私がコーヒーをおごります。',
  },
  MEC013: {
    en: 'I asked what “more or less” means and everybody looked away. Never mind, I shall not learn it.',
    ja: '「だいたい」の意味を聞いたら、みんな目をそらしました。大丈夫です、覚えませんから。',
  },
  MEC014: {
    en: 'I change one filter while the tea steeps. If the tea is bitter, I was slow that day.',
    ja: '紅茶を蒸らす間に、フィルターを一つ替えます。お茶が渋い日は、私が遅かった日です。',
  },
  MEC015: {
    en: 'The child who knew every toy-brick manual by heart grew up to be me. Bolts hurt bare feet just as much.',
    ja: 'ブロックの説明書を暗記していた子が、大きくなって私になりました。裸足で踏むと痛いのは、ボルトも同じですね。',
  },
  MEC016: {
    en: 'The lowest drawer of my toolbox is full of sweets. I use them to repair people.',
    ja: '工具箱のいちばん下には飴が入っています。飛行機ではなく、人を直すときに使います。',
  },
  MEC017: {
    en: 'Scrap? This aircraft still has a story to tell. Sit down, it is a long one.',
    ja: 'ポンコツだなんて。まだ話の残っている飛行機ですよ。お座りください、少し長くなります。',
  },
  MEC018: {
    en: 'Shh. Do you hear that? … Nothing at all. Then it is done.',
    ja: 'しっ。聞こえますか？……何の音もしませんね。それなら完了です。',
  },
  MEC019: {
    en: "Wipe it, tighten it, grease it. Thirty years now. Blueprints? The lines on my palm'll do.",
    ja: '拭いて、締めて、油を差して、かれこれ三十年だべ。設計図？わしの手相が設計図よ。',
  },
  MEC020: {
    en: 'The life of an aircraft is not a number but a habit. I will teach it good ones.',
    ja: '飛行機の寿命は数字ではなく、癖です。良い癖をつけてみせます。',
  },
  MEC021: {
    en: 'Certified for a whole week! I embroidered the “trainee” on my overalls myself. Pretty, isn’t it?',
    ja: '資格を取って一週間！作業着の背中の「見習い」の刺繍、自分で縫いました。かわいいでしょう？',
  },
  MEC022: {
    en: 'Our car was two years younger than my grandmother. “Discontinued” only meant: now you make the part.',
    ja: 'うちの車は祖母より二つ年下でした。「生産終了」とは、これからは自分で削って作れという意味でした。',
  },
};

const clerks: Readonly<Record<string, Introduction>> = {
  HRM001: {
    en: 'One look at the spacing of a résumé tells me who will be late on Mondays. You, boss … you pass.',
    ja: '履歴書の余白を見れば、月曜に遅刻する人かどうか分かります。社長は……合格です。',
  },
  HRM002: {
    en: 'Meetings standing up, lunch sitting down. That one rule has prevented three strikes.',
    ja: '会議は立って、昼食は座って。この決まり一つで、ストライキを三回防ぎました。',
  },
  HRM003: {
    en: 'My training manual begins like this: “You may get it wrong. Only here.”',
    ja: '私の作った研修教材は、こう始まります。「間違えてかまいません。ここでだけ。」',
  },
  HRM004: {
    en: 'I solve hangar plans like puzzles. I have just found room for one more aircraft!',
    ja: '格納庫の配置図をパズルのように解くのが趣味です。たった今、もう一機入る場所を見つけました！',
  },
  HRM005: {
    en: "Happy first day, boss! Ask me anything. If I don't know it either, we'll find out together.",
    ja: '社長、初出勤おめでとうございます！何でも聞いてください。私も知らなければ、一緒に調べましょう。',
  },
  HRM006: {
    en: 'I look after the birthday cakes. Once I put ten candles too few. She was delighted.',
    ja: '社員の誕生日ケーキ担当です。ろうそくを十本少なく立てたことがありますが、とても喜ばれました。',
  },
  HRM007: {
    en: 'My first salary went into a label printer. This company no longer has a drawer without a name.',
    ja: '初任給でラベルプリンターを買いました。もうこの会社に、名前のない引き出しはありません。',
  },
  HRM008: {
    en: 'Receipts go to me. Crumpled ones I smooth out. Missing ones … no, missing ones are not possible.',
    ja: '領収書は私にください。しわは伸ばします。なくした分は……なくした分はだめです。',
  },
  HRM009: {
    en: 'I love the office on payday morning. Everybody takes the stairs two at a time.',
    ja: '給料日の朝のオフィスがいちばん好きです。みんな階段を一段飛ばしで上がってきますから。',
  },
  HRM010: {
    en: 'Let those who rest, rest. A wing has to fold before it can open again.',
    ja: '休んでいる人は起こさないほうがいいんです。翼もたたんでおかないと、また広げられませんから。',
  },
  HRM011: {
    en: 'Yes, like the piano exercises. You gave up at number thirty, did you not? I never give up on people halfway.',
    ja: 'はい、ピアノ教室のあの名前と同じです。30番でやめましたよね？私は人を途中で諦めません。',
  },
  HRM012: {
    en: 'I read contracts from the smallest print up. That is where the good stories hide.',
    ja: '契約書はいちばん小さい字から読みます。面白い話は、決まってそこに隠れていますから。',
  },
  HRM013: {
    en: 'All twenty-two plants in this office have names. Please use them when you water.',
    ja: 'オフィスの鉢植えは二十二鉢、全部に名前があります。水をやるときは、名前を呼んであげてください。',
  },
  HRM014: {
    en: 'You recognize good people in the corridor, not in the interview room. That is why my chair stands there.',
    ja: 'いい人は、面接室ではなく廊下で分かります。だから私の椅子は廊下にあるんです。',
  },
  HRM015: {
    en: 'When I hear a quarrel I walk in with sliced mango. Nobody can stay angry with a mouth full of mango.',
    ja: '言い争う声が聞こえたら、マンゴーを切って入っていきます。口にマンゴーがあると、人は怒れません。',
  },
  HRM016: {
    en: 'On lease renewal days I always wear a bow tie. When the other side chuckles, the negotiation begins.',
    ja: 'リース更新の日は、必ず蝶ネクタイです。相手がくすっと笑ったら、そこからが交渉です。',
  },
  HRM017: {
    en: 'People see my size and take this for the guardroom. No, it is counseling. There are tissues, and cookies.',
    ja: '体格を見て警備室と思われますが、相談室で合っています。ティッシュもクッキーもありますよ。',
  },
  HRM018: {
    en: 'Park a truck in an Istanbul alley first. Then tell me the hangar is too small.',
    ja: '格納庫が狭いというお話は、イスタンブールの路地にトラックを停めてみてから伺います。',
  },
  HRM019: {
    en: 'I am the new one who passes round mate instead of coffee. One cup, many people. They say that is a team.',
    ja: 'コーヒーの代わりにマテ茶を回す新人です。カップは一つ、人は大勢。それがチームなんですって。',
  },
};

export const introductions: Readonly<Record<string, Introduction>> = { ...pilots, ...mechanics, ...clerks };
