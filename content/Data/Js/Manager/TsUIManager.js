const dialog = require('lib/dialog');
const help = require('lib/help');
const prompts = require('lib/prompts');

exports.default = class TsUIManager {
  awake() {
    const windows = CS.Moxa.UI.UIManager.Instance;
    windows.OnDialogOk.add((text, onOk) => { dialog.ask(text).then(() => onOk?.()); });
    windows.OnShowHelp.add(help.show);
    windows.OnShowPrompt.add(prompts.show);
    windows.OnClosePrompt.add(prompts.close);
  }
};
