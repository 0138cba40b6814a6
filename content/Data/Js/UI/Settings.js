const screen = require('lib/screen');
const sounds = require('lib/sounds');
const touch = require('lib/touch');
const {Window, after, translate} = require('lib/window');

const {SonavoxAudioManager} = CS.Moxa.Sonavox;

const tiers = ['Low', 'Medium', 'High'];
const readable = 'Description';
const volumes = {
  Music: {categories: ['BGM']},  // which plays anyway
  Sound: {categories: ['SFX'], sample: 'sfx_ui_slider'},
  Voices: {categories: ['VOICE', 'SYS_VOICE', 'BATTLE_VOICE'], sample: 'vo_sample'},
};
const languages = {enu: 'English', chs: '简体中文'};

exports.default = class Settings extends Window {
  texts = {
    'Panel/Title': 'settings.title', 'Panel/Language': 'settings.language', 'Panel/TextSize': 'settings.text', 'Panel/Music': 'settings.music',
    'Panel/Sound': 'settings.sound', 'Panel/Voices': 'settings.voices', 'Panel/Mute': 'settings.mute', 'Panel/FullScreen': 'settings.fullscreen',
    'Panel/Quality': 'settings.quality', 'Panel/Controls': 'settings.controls', 'Panel/Controls/Choice': 'settings.change',
    'Panel/Touch': 'settings.touch', 'Panel/Touch/Layout': 'settings.layout', Back: 'settings.back',
  };
  clicks = {
    'Panel/Language/Choice': 'nextLanguage', 'Panel/TextSize/Choice': 'nextSize', 'Panel/Mute/Choice': 'toggleMute', 'Panel/FullScreen/Choice': 'toggleFullScreen',
    'Panel/Quality/Choice': 'nextQuality', 'Panel/Controls/Choice': 'Controls', Back: 'leave',
    'Panel/Touch/Choice': 'toggleTouch', 'Panel/Touch/Layout': 'arrange',
  };

  samples = {};  // that were played last

  setup() {
    super.setup();
    this.link('Panel/Touch/Choice', {selectOnRight: 'Panel/Touch/Layout', selectOnDown: 'Back'});
    this.link('Panel/Touch/Layout', {selectOnLeft: 'Panel/Touch/Choice', selectOnUp: 'Panel/Mute/Choice'});
    this.link('Back', {selectOnUp: 'Panel/Touch/Choice'});
    this.isBlurred = CS.RenderManager.IsInHalfRateShading();  // some handhelds save power that way
    for (const [line, {categories, sample}] of Object.entries(volumes)) {
      const slider = this.find(`Panel/${line}/Volume`).GetComponent(CS.Slider);
      slider.SetValueWithoutNotify(this.audio.GetVolume(categories[0]));
      slider.onValueChanged.add(value => {
        for (const category of categories) this.audio.SetVolume(category, value);
        if (sample) this.letHear(sample);
      });
    }
  }

  // How loud it is now; the next one waits for the end of this one.
  letHear(sample) {
    if (!sounds.isAlive(this.samples[sample] ?? 0)) this.samples[sample] = sounds.play(sample);
  }

  showTexts() {
    super.showTexts();
    this.setText('Panel/Language/Choice', languages[this.settings.Language]);
    this.setText('Panel/TextSize/Choice', translate(touch.isOn ? 'settings.textTouch' : `settings.text${this.textSize}`));
    this.find('Panel/TextSize/Choice').GetComponent(CS.Button).interactable = !touch.isOn;
    this.find('Panel/TextSize/Choice/Next').gameObject.SetActive(!touch.isOn);
    this.showSwitch('Panel/Mute/Choice', this.isMute);
    this.showSwitch('Panel/FullScreen/Choice', CS.Screen.fullScreen);
    this.showSwitch('Panel/Touch/Choice', touch.isOn);
    this.setText('Panel/Quality/Choice', translate(`settings.quality.${this.picture.settings.Name}`) + (this.isBlurred ? translate('settings.blurred') : ''));
  }

  showSwitch(path, isOn) {
    this.setText(path, translate(isOn ? 'settings.on' : 'settings.off'));
    const slider = this.find(path).GetComponent(CS.Moxa.UI.ToggleSlider);
    slider.OnValueChangedCallback = () => this.showTexts();  // it may have changed again on the way
    if (slider.isOn !== isOn && !slider.switching) slider.Switching();
  }

  get audio() { return SonavoxAudioManager.Instance; }
  get isMute() { return this.audio.GetVolume('MASTER_OUT') === 0; }
  get picture() { return CS.ZarnRenderAsset.Current; }
  get settings() { return CS.SettingsManager.Instance.MiscSettings; }

  // Of the texts to read, not of those on buttons.
  get textSize() { return this.settings.StyleSettings.get(readable) ?? 0; }
  nextSize(step) {
    const {UIStyleSheet} = CS.Moxa.UI.UIManager.Instance, count = UIStyleSheet.GetStyleTiers(readable).length;
    this.settings.SetStyleTier(readable, (this.textSize + step + count) % count);
    UIStyleSheet.LoadStyleSettings();
    this.showTexts();
  }

  nextLanguage(step) {
    this.settings.Language = after(this.settings.Language, Object.keys(languages), step);
    CS.SettingsManager.Instance.GameSettings.Save();
    CS.Moxa.Locale.LocaleInitializer.Instance.Init();
  }

  toggleMute() {
    this.audio.SetVolume('MASTER_OUT', this.isMute ? 1 : 0);
    this.showTexts();
  }

  nextQuality(step) {
    const next = after(this.picture.settings.Name, tiers, step);
    const tier = CS.Moxa.Asset.AssetManagerBase.Instance.LoadAsset(`Rendering/${next}`, this.component);
    this.picture.Apply(tier.settings.Clone());
    this.showTexts();
  }

  toggleFullScreen() {
    screen.setFull(!CS.Screen.fullScreen);
    this.showTexts();
  }

  toggleTouch() {
    touch.set(!touch.isOn);
    this.showTexts();
  }

  arrange() { touch.arrange(); }

  back() { this.leave(); }

  close() { CS.SettingsManager.Instance.GameSettings.Save(); }
};
