const updates = require('lib/updates');

exports.default = class TsPatchManager {
  awake() { updates.start(this.component.gameObject.GetComponent(CS.Moxa.Asset.PatchManager)); }
  onDestroy() { updates.stop(); }
};
