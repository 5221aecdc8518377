/**
 * Builds the page with which a sign-in ends in the player's browser. It says that the sign-in has succeeded, and closes itself.
 */
import type { Language } from '../../../rules/records/columnTypes.ts';

export const CALLBACK_COUNTDOWN_SEC = 5;

interface CallbackTexts {
  readonly welcome: string;
  readonly success: string;
  readonly countingFn: (seconds: number) => string;
  readonly fallback: string;
}

const CALLBACK_MSGS: Readonly<Record<Language, CallbackTexts>> = {
  ko: {
    welcome: 'Wingloom에 오신 것을 환영합니다!',
    success: '로그인에 성공했습니다.',
    countingFn: (seconds) => `${seconds}초 후 이 창이 자동으로 닫힙니다...`,
    fallback: '자동으로 닫히지 않으면 이 창을 닫아 주세요.',
  },
  en: {
    welcome: 'Welcome to Wingloom!',
    success: 'Login successful.',
    countingFn: (seconds) => `This window will close automatically in ${seconds}s...`,
    fallback: 'If it does not close automatically, please close this window.',
  },
  ja: {
    welcome: 'Wingloomへようこそ！',
    success: 'ログインに成功しました。',
    countingFn: (seconds) => `${seconds}秒後にこのウィンドウは自動的に閉じます...`,
    fallback: '自動的に閉じない場合は、このウィンドウを閉じてください。',
  },
};

/** Draws fine lines that run together into a wing, as on the game's first page. */
const drawThreads = (count: number): string =>
  Array.from({ length: count }, (_, thread) => {
    const share = thread / (count - 1);
    const bend = 820 - share * 90;
    const [start, tip, reach] = [640 + share * 230, 60 + share ** 1.5 * 620, 1640 - share * 220].map(Math.round);
    const style = `opacity:${(0.6 - share * 0.45).toFixed(2)};animation-delay:${thread * 30}ms`;
    return `<path pathLength="1" style="${style}" d="M-20 ${start}C520 ${Math.round(bend + 40)} 1060 ${Math.round(bend - 60)} ${reach} ${tip}"/>`;
  }).join('');

const icon = encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64"><rect width="64" height="64" rx="14" fill="#4f3562"/><path d="M6 45C26 47 45 38 58 17C56 39 38 55 13 52C10 51.5 7.5 49 6 45Z" fill="#ffb380"/></svg>',
);

/** The page needs no other file except the logo, because the server that sends the page is closed soon afterwards. */
export const buildCallbackPageHtml = (language: Language, hasLogo: boolean): string => {
  const { welcome, success, countingFn, fallback } = CALLBACK_MSGS[language];
  const lines = Array.from({ length: CALLBACK_COUNTDOWN_SEC }, (_, passed) => countingFn(CALLBACK_COUNTDOWN_SEC - passed));
  return `<!doctype html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="google" content="notranslate">
<title>Wingloom</title>
<link rel="icon" href="data:image/svg+xml,${icon}">
<style>
  html { color-scheme: dark; background: linear-gradient(#17142e, #2f2550 42%, #6d4167 78%, #e08a6c 108%) fixed #17142e }
  body { display: grid; place-content: center; justify-items: center; min-height: 100vh; margin: 0; padding: 0 24px 12vh; box-sizing: border-box;
    color: #fdeee0; font: 18px/1.5 "Pretendard Variable", Pretendard, "Malgun Gothic", "Yu Gothic UI", system-ui, sans-serif; text-align: center; word-break: keep-all }
  :lang(ja) body { font-family: "Yu Gothic UI", "Hiragino Sans", system-ui, sans-serif }
  svg { position: fixed; inset: 0; width: 100%; height: 100%; fill: none; stroke: #ffb380; stroke-width: 1.2; z-index: -1 }
  path { stroke-dasharray: 1; animation: weave 2.4s cubic-bezier(.3, 0, .2, 1) backwards }
  h1 { margin: 0; font-size: clamp(28px, 4.4vw, 52px); font-weight: 300; letter-spacing: -.02em; line-height: 1.25 }
  img { display: block; max-width: 280px; max-height: 120px; margin: 28px 0 16px }
  p { margin: 12px 0 0; font-size: 22px }
  p::before { content: "✓"; margin-right: .5em; color: #ffb380 }
  output { margin-top: 8px; color: #d9c6d0; font-variant-numeric: tabular-nums }
  h1, img, p, output { animation: rise .7s ease-out backwards }
  img { animation-delay: .1s } p { animation-delay: .2s } output { animation-delay: .3s }
  @keyframes weave { from { stroke-dashoffset: 1 } }
  @keyframes rise { from { opacity: 0; transform: translateY(10px) } }
  @media (prefers-reduced-motion: reduce) { * { animation: none !important } }
</style>
</head>
<body>
<svg viewBox="0 0 1600 900" preserveAspectRatio="xMidYMid slice" aria-hidden="true">${drawThreads(34)}</svg>
<h1>${welcome}</h1>
${hasLogo ? '<img src="/logo.png" alt="Wingloom">' : ''}
<p>${success}</p>
<output>${lines[0]}</output>
<script>
  const lines = ${JSON.stringify(lines.slice(1))};
  const output = document.querySelector('output');
  const counting = setInterval(() => {
    const line = lines.shift();
    output.textContent = line ?? ${JSON.stringify(fallback)};
    if (line) return;
    clearInterval(counting);
    window.close();
    // Some browsers let a page close only what it has opened itself.
    window.open('', '_self');
    window.close();
  }, 1000);
</script>
</body>
</html>`;
};
