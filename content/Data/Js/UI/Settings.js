const screen = require('lib/screen');
const sounds = require('lib/sounds');
const {Window, translate} = require('lib/window');

const languages = {enu: 'English', chs: '简体中文'};

exports.default = class Settings extends Window {
  texts = {
    'Panel/Title': 'settings.title', 'Panel/Language': 'settings.language', 'Panel/Music': 'settings.music',
    'Panel/Sound': 'settings.sound', 'Panel/FullScreen': 'settings.fullscreen', 'Panel/Back': 'settings.back',
  };
  clicks = {'Panel/Language/Choice': 'nextLanguage', 'Panel/FullScreen/Choice': 'toggleFullScreen', 'Panel/Back': 'close'};

  setup() {
    super.setup();
    for (const [line, category] of [['Music', 'BGM'], ['Sound', 'SFX']]) {
      const slider = this.find(`Panel/${line}/Volume`).GetComponent(CS.Slider);
      slider.SetValueWithoutNotify(sounds.volume(category));
      slider.onValueChanged.add(value => sounds.setVolume(category, value));
    }
  }

  showTexts() {
    super.showTexts();
    this.setText('Panel/Language/Choice', languages[this.settings.Language]);
    this.setText('Panel/FullScreen/Choice', translate(CS.Screen.fullScreen ? 'settings.on' : 'settings.off'));
  }

  get settings() { return CS.SettingsManager.Instance.MiscSettings; }

  nextLanguage() {
    const codes = Object.keys(languages);
    this.settings.Language = codes[(codes.indexOf(this.settings.Language) + 1) % codes.length];
    CS.SettingsManager.Instance.GameSettings.Save();
    CS.Moxa.Locale.LocaleInitializer.Instance.Init();
  }

  toggleFullScreen() {
    screen.setFull(!CS.Screen.fullScreen);
    this.showTexts();
  }

  back() { this.close(); }
};
