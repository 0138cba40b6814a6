const dialog = require('lib/dialog');

exports.default = class TsUIManager {
  awake() {
    CS.Moxa.UI.UIManager.Instance.OnDialogOk.add((text, onOk) => { dialog.ask(text).then(() => onOk?.()); });
  }
};
