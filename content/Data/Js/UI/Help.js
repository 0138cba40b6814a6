const help = require('lib/help');
const {Window} = require('lib/window');

const {MarkdownRenderer} = CS.Moxa.UI.Markdown;

exports.default = class Help extends Window {
  texts = {'Panel/Title': 'help.title', Back: 'settings.back'};
  clicks = {Back: 'leave'};

  showTexts() {
    super.showTexts();
    this.find('Panel/Text').GetComponent(MarkdownRenderer).Source = help.text();
  }

  back() { this.leave(); }
};
