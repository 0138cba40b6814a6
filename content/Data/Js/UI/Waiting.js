const flow = require('lib/flow');
const {Window, translate} = require('lib/window');

const room = () => CS.PvpWaitLogic.Instance;
const nameOf = player => player.Name || player.Id;

// Over the room where players wait for a fight: who is there, and how long until it begins.
exports.default = class Waiting extends Window {
  texts = {Leave: 'waiting.leave'};
  clicks = {Leave: 'leave'};

  open() {
    this.shown = null;
    super.open();
  }

  update(seconds) {
    super.update(seconds);
    if (!room()) return;
    const names = [...room().m_playerList].map(nameOf).join('\n'), {FightCount} = room();
    const title = FightCount > 0 ? translate('waiting.fight').replace('{0}', FightCount) : translate('waiting.title');
    if (this.shown === title + names) return;
    this.shown = title + names;
    this.setText('Panel/Title', title);
    this.setText('Panel/Names', names);
  }

  back() { this.leave(); }
  leave() { flow.enter('SceneLobby'); }
};
