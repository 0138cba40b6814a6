// Players of several devices begin at the same time: their display counts three seconds down.

const from = 3;
const late = 60;  // steps: who comes back after them goes on at once

exports.Countdown = class Countdown {
  left = 0;

  constructor(place) {
    this.place = place.gameObject;
    this.number = place.Find('Number').GetComponent(CS.Label);
  }

  begin(mode) {
    const isNew = Boolean(mode.isShared) && !mode.isAlone && !mode.hasBegun && CS.LockStepManager.Instance.m_logicFrame < late;
    Object.assign(this, {mode, left: isNew ? from : 0});
    mode.hasBegun = true;
    this.place.SetActive(isNew);
    if (isNew) mode.freeze(true);
  }

  update(seconds) {
    if (this.left <= 0) return;
    this.left -= seconds;
    this.number.text = String(Math.ceil(this.left));
    if (this.left > 0) return;
    this.place.SetActive(false);
    this.mode.freeze(false);
  }
};
