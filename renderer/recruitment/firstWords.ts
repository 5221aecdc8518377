/** What a new person says first. */
import type { EmployeeRole, MasterEmployee } from '../../rules/records/staff.ts';
import { getLang } from '../texts/language.ts';
import { getEmpIntro } from '../texts/recordTexts.ts';

type Line = { readonly en: string; readonly ja: string };

const lines: Readonly<Record<EmployeeRole, readonly [Line, ...Line[]]>> = {
  PILOT: [
    { en: 'My bag is packed. Where are we flying first?', ja: '荷物はまとめてあります。最初はどこへ飛びますか？' },
    {
      en: 'Show me the aircraft, and then the coffee. In that order.',
      ja: 'まず機体、それからコーヒー。その順番でお願いします。',
    },
    {
      en: 'I promise smooth landings, and honest words about the others.',
      ja: '滑らかな着陸を約束します。そうでない時は、正直に言います。',
    },
    { en: 'New logbook, first page. I saved it for you.', ja: '新しい航空日誌の最初のページ、空けてあります。' },
  ],
  DISPATCHER: [
    { en: 'Give me a map and a telephone, and nobody will be late.', ja: '地図と電話をください。誰も遅刻させません。' },
    {
      en: 'I have already looked at tomorrow’s weather. Bring a jacket.',
      ja: '明日の天気はもう見ておきました。上着を忘れずに。',
    },
    {
      en: 'Which desk is mine? The one with the most screens, I hope.',
      ja: '私の席はどこですか？画面が一番多い席だと嬉しいです。',
    },
  ],
  MECHANIC: [
    {
      en: 'I heard your engine from the gate. We should talk about it.',
      ja: '門のところでエンジン音を聞きました。少しお話があります。',
    },
    {
      en: 'My tools come with me. They know their places better than I do.',
      ja: '工具は持参しました。置き場所は工具の方がよく知っています。',
    },
    {
      en: 'If it flies, I keep it flying. If not, give me until Friday.',
      ja: '飛ぶものは飛ばし続けます。飛ばないものは金曜日までください。',
    },
  ],
  HR: [
    {
      en: 'By noon I will know everybody’s name. By evening, their birthdays.',
      ja: 'お昼までに全員の名前を、夕方までに誕生日を覚えます。',
    },
    { en: 'A good company starts with a good rota. And biscuits.', ja: 'いい会社はいい勤務表から始まります。それとお菓子から。' },
    { en: 'Leave the paperwork to me. You go and fly.', ja: '書類は任せてください。あなたは飛んできてください。' },
  ],
};

/** The catalogue quotes everybody in Korean. In other languages he says what one of his trade would, always the same. */
export const sayFirstWords = (employee: MasterEmployee): string => {
  const lang = getLang();
  if (lang === 'ko') return getEmpIntro(employee);
  const own = lines[employee.role];
  return (own[Number(employee.id.replace(/\D/g, '')) % own.length] ?? own[0])[lang];
};
