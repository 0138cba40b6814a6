const dialog = require('lib/dialog');
const help = require('lib/help');
const prompts = require('lib/prompts');
const services = require('lib/services');
const {translate} = require('lib/window');

// Who has no network would be told to try again for ever.
async function onDialog(text, onOk) {
  const wayOn = text === translate('CheckNetworkSettingsAndRetry') ? translate('login.offline') : undefined;
  if (await dialog.ask(text, wayOn)) onOk?.();
  else if (CS.Moxa.UI.UIManager.Instance.FindWindow('Login')) services.playOffline();
}

exports.default = class TsUIManager {
  awake() {
    const windows = CS.Moxa.UI.UIManager.Instance;
    windows.OnDialogOk.add((text, onOk) => { onDialog(text, onOk); });
    windows.OnShowHelp.add(help.show);
    windows.OnShowPrompt.add(prompts.show);
    windows.OnClosePrompt.add(prompts.close);
  }
};
