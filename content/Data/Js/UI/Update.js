const updates = require('lib/updates');
const {Window, translate} = require('lib/window');

exports.default = class Update extends Window {
  update() {
    const {step, part} = updates.progress();
    this.setText('Step', translate(`update.${step}`));
    this.find('Bar').GetComponent(CS.Slider).value = part;
  }
};
