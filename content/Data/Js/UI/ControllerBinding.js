const couch = require('lib/couch');
const {Window, translate} = require('lib/window');

const pause = 0.3;  // seconds, so that the press that takes a controller chooses nothing

// Which controller is whose, before two play at one screen.
exports.default = class ControllerBinding extends Window {
  isMenu = false;  // the buttons stand side by side
  texts = {'Panel/Title': 'couch.title', 'Panel/Begin': 'couch.begin', 'Panel/Anew': 'couch.anew', 'Panel/Back': 'settings.back'};
  clicks = {'Panel/Begin': 'begin', 'Panel/Back': 'leave'};

  setup() {
    super.setup();
    this.submit = this.find('Submit').GetComponent(CS.ButtonAction);
    this.seats = [...this.component.bindingSlots];
    this.seats.forEach((seat, player) => {
      seat.playerId = player;
      seat.UpdateController();
    });
  }

  showTexts() {
    super.showTexts();
    for (const [index, seat] of ['First', 'Second'].entries()) {
      this.setText(`Panel/${seat}/Name`, translate('together.seat').replace('{0}', index + 1));
      this.setText(`Panel/${seat}/Empty`, translate('couch.press'));
      this.setText(`Panel/${seat}/Taken/Confirm`, `<action=Confirm> ${translate('couch.take')}`);
      this.setText(`Panel/${seat}/Taken/Ready`, translate('couch.ready'));
    }
  }

  update(seconds) {
    super.update();
    this.wait -= seconds;
    this.submit.enabled = !(this.wait > 0);
    const taken = this.seats.filter(seat => seat.HasControllerAssigned).length;
    if (taken === this.taken) return;
    this.taken = taken;
    this.wait = pause;
    this.submit.enabled = false;
    const next = this.find(taken === this.seats.length ? 'Panel/Begin' : 'Panel/Back').GetComponent(CS.Selectable);
    this.group.SetCurrentSelectable(next, false, true);
  }

  begin() { couch.begin(); }

  back() { this.leave(); }
  leave() {
    couch.end();  // first, so that the window below knows whose keys it shows
    super.leave();
  }
};
