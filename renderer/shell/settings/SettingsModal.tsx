import { type ReactNode, useState } from 'react';
import type { Language } from '../../../rules/records/columnTypes.ts';
import { QuitWarning } from '../../flight/QuitWarning.tsx';
import { changeSettings, loadSettings, type Settings, type Theme } from '../../state/settingsRecord.ts';
import { type TextKey, t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { Dialog } from '../../widgets/Dialog.tsx';
import { checkForUpdates, useUpdateStore } from '../updates/useUpdateStore.ts';
import { AccountSettings } from './AccountSettings.tsx';
import { DiagnosticFile } from './DiagnosticFile.tsx';
import { Feedback } from './Feedback.tsx';
import { Section } from './Section.tsx';
import './settings.css';

interface Props {
  readonly onClose: () => void;
  /** Called to return to the title screen. Absent when the settings were opened there. */
  readonly onMainMenu?: () => void;
}

const tabs = ['display', 'audio', 'language', 'account', 'update', 'feedback', 'exit'] as const;
const sizeNames: Record<Settings['windowSize'], string> = {
  '1366x768': '1366 × 768',
  '1600x900': '1600 × 900',
  '1920x1080': '1920 × 1080',
};
const themeNames: Record<Theme, string> = { dusk: 'Dusk Apricot', cerulean: 'Cerulean Brick', olive: 'Olive Custard' };
const languageNames: Record<Language, string> = { ko: '한국어', en: 'English', ja: '日本語' };

/** Shows the settings. Every change takes effect at once. */
export const SettingsModal = ({ onClose, onMainMenu }: Props) => {
  const [settings, setSettings] = useState(loadSettings);
  const [tab, setTab] = useState<(typeof tabs)[number]>('display');
  const [showsNotice, setShowsNotice] = useState(false);
  const change = (changes: Partial<Settings>) => setSettings(changeSettings(settings, changes));

  // All tabs stay mounted, so that an unsent message isn't lost when the player looks at another tab.
  const panels: Record<(typeof tabs)[number], ReactNode> = {
    display: (
      <>
        <Section title="app_settings_screen">
          <Choices
            names={sizeNames}
            chosen={settings.windowSize}
            onChoose={(windowSize) => {
              change({ windowSize });
              const [width = 1366, height = 768] = windowSize.split('x').map(Number);
              void window.windowAPI.resize(width, height);
            }}
          />
        </Section>
        <Section title="app_settings_theme">
          <Choices names={themeNames} chosen={settings.theme} onChoose={(theme) => change({ theme })} />
        </Section>
      </>
    ),
    audio: (
      <>
        <Volume title="app_settings_bgm" value={settings.musicVolume} onChange={(musicVolume) => change({ musicVolume })} />
        <Check isOn={settings.muteBgmDuringFlight} onChange={(muteBgmDuringFlight) => change({ muteBgmDuringFlight })}>
          {t('app_settings_bgm_flight_mute')}
        </Check>
        <Check isOn={settings.landingOnly} onChange={(landingOnly) => change({ landingOnly })}>
          {t('app_settings_bgm_land')}
          <small>{t('app_settings_bgm_desc')}</small>
        </Check>
        <Volume title="app_settings_sfx" value={settings.sfxVolume} onChange={(sfxVolume) => change({ sfxVolume })} />
      </>
    ),
    language: (
      <Section title="app_settings_lang">
        <Choices
          names={languageNames}
          chosen={settings.language}
          onChoose={(language) => {
            change({ language });
            // The main process uses this language for the mails in the player's inbox. Without a game, this call fails, but then
            // there are no mails.
            window.gameStateAPI.saveUser({ language }).catch(() => undefined);
            setShowsNotice(true);
          }}
        />
      </Section>
    ),
    account: <AccountSettings />,
    update: <UpdateSettings />,
    feedback: (
      <>
        <Feedback />
        <DiagnosticFile />
      </>
    ),
    exit: (
      <Section title="app_settings_game">
        <div className="choices">
          {onMainMenu && (
            <button type="button" onClick={onMainMenu}>
              {t('app_settings_main_menu')}
            </button>
          )}
          <button type="button" onClick={() => void window.appAPI.quit()}>
            {t('app_settings_quit')}
          </button>
        </div>
        <QuitWarning />
      </Section>
    ),
  };
  return (
    <Dialog key="settings" label={t('app_settings_title')} onDismiss={onClose} className="wide settings">
      <header>
        <h2>{t('app_settings_title')}</h2>
        <CloseButton onClick={onClose} />
      </header>
      <div role="tablist" className="tabs">
        {tabs.map((name) => (
          <button key={name} type="button" role="tab" aria-selected={tab === name} onClick={() => setTab(name)}>
            {t(`settings_tab_${name}`)}
          </button>
        ))}
      </div>
      {tabs.map((name) => (
        <div key={name} role="tabpanel" aria-label={t(`settings_tab_${name}`)} hidden={tab !== name}>
          {panels[name]}
        </div>
      ))}
      <p className="version">Wingloom v{window.appAPI.getVersion() || '0.0.0'} · BETA VERSION</p>
      {showsNotice && (
        <Dialog label={t('app_lang_notice')}>
          <p>{t('app_lang_notice')}</p>
          <footer>
            <button type="button" className="primary" onClick={() => setShowsNotice(false)}>
              {t('app_lang_notice_ok')}
            </button>
          </footer>
        </Dialog>
      )}
    </Dialog>
  );
};

interface ChoicesProps<Value extends string> {
  readonly names: Readonly<Record<Value, string>>;
  readonly chosen: Value;
  readonly onChoose: (value: Value) => void;
}

const Choices = <Value extends string>({ names, chosen, onChoose }: ChoicesProps<Value>) => (
  <div className="choices">
    {(Object.keys(names) as Value[]).map((value) => (
      <button key={value} type="button" aria-pressed={value === chosen} onClick={() => onChoose(value)}>
        {names[value]}
      </button>
    ))}
  </div>
);

interface VolumeProps {
  readonly title: TextKey;
  readonly value: number;
  readonly onChange: (value: number) => void;
}

const Volume = ({ title, value, onChange }: VolumeProps) => (
  <section>
    <h3>
      {t(title)} <output>{value}</output>
    </h3>
    <input
      type="range"
      min={0}
      max={100}
      value={value}
      aria-label={t(title)}
      onChange={({ target }) => onChange(target.valueAsNumber)}
    />
  </section>
);

interface CheckProps {
  readonly isOn: boolean;
  readonly onChange: (isOn: boolean) => void;
  readonly children: ReactNode;
}

const Check = ({ isOn, onChange, children }: CheckProps) => (
  <label className="check">
    <input type="checkbox" checked={isOn} onChange={({ target }) => onChange(target.checked)} />
    <span>{children}</span>
  </label>
);

const UpdateSettings = () => {
  const { phase, latestVersion } = useUpdateStore(({ state }) => state);
  const lines: Partial<Record<typeof phase, string>> = {
    checking: t('upd_checking'),
    'not-available': t('upd_not_available'),
    available: `${t('upd_available')} (v${latestVersion})`,
    unsupported: t('upd_unavailable'),
    error: t('upd_error_check'),
  };
  return (
    <Section title="upd_settings_label">
      <div className="choices">
        <button type="button" disabled={phase === 'checking'} onClick={checkForUpdates}>
          {t('upd_btn_check')}
        </button>
      </div>
      <p role="status">{lines[phase]}</p>
    </Section>
  );
};
