// Players of several devices begin at the same time: their display counts three seconds down. It goes by the steps of the fight,
// so it is over for all at once, and whoever comes back later sees none.

const from = 3;

exports.Countdown = class Countdown {
  constructor(place) {
    this.place = place.gameObject;
    this.number = place.Find('Number').GetComponent(CS.Label);
  }

  begin(mode) {
    Object.assign(this, {mode, isOn: undefined});  // the window of the stage before may have held the hero
    this.update();
  }

  get left() {
    const clock = CS.LockStepManager.Instance, {isShared, isAlone} = this.mode;
    return isShared && !isAlone && !clock.IsSimpleLogicPlay() ? from - clock.m_logicFrame / clock.m_logicFps : 0;
  }

  update() {
    const {left, mode} = this, isOn = left > 0;
    if (isOn) this.number.text = String(Math.ceil(left));
    if (isOn === this.isOn) return;
    this.isOn = isOn;
    this.place.SetActive(isOn);
    if (mode.isShared && !mode.isOver) mode.freeze(isOn);
  }
};
