// Players of several devices begin at the same time: their display counts three seconds down. It goes by the steps of the fight,
// so it is over for all at once, and whoever comes back later sees none.

const sounds = require('lib/sounds');

const from = 3;

exports.Countdown = class Countdown {
  isOn = false;

  constructor(place) {
    this.place = place.gameObject;
    this.number = place.Find('Number').GetComponent(CS.Label);
  }

  begin(mode) {
    this.mode = mode;
    this.update();
  }

  stop() { if (this.isOn) this.hold(false); }

  get left() {
    const clock = CS.LockStepManager.Instance;
    return this.mode.isWithOthers && !clock.IsSimpleLogicPlay() ? from - clock.m_logicFrame / clock.m_logicFps : 0;
  }

  update() {
    const {left} = this, isOn = left > 0, text = String(Math.ceil(left));
    if (isOn && (!this.isOn || text !== this.number.text)) sounds.play('sfx_ui_count');
    if (isOn) this.number.text = text;
    if (isOn !== this.isOn) this.hold(isOn);
  }

  // Windows over the fight hold the heroes, too, and let go of them at other times.
  hold(isOn) {
    this.isOn = isOn;
    this.place.SetActive(isOn);
    CS.GameInputManager.Instance?.SetActorActionLock(CS.Moxa.Input.LockFlag.Cinema, isOn);
  }
};
