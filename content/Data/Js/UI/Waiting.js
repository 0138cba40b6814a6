const flow = require('lib/flow');
const team = require('lib/team');
const {TipsWindow} = require('lib/tips_window');
const touch = require('lib/touch');
const {fill, plain, translate} = require('lib/window');

const room = () => CS.PvpWaitLogic.Instance;
const nameOf = player => plain(player.Name || player.Id);
const boardOf = id => CS.BattleBase.Cur.PlayerObjMgr.ActorList.find(({PlayerID}) => PlayerID === id)?.UIInfoBoard;
const nobody = -1, ready = 1;  // marks above somebody's head

const greetings = [1, 2, 3, 4];
const greeting = 1003;  // the command by which all hear it

// Over the room where players wait for a fight: who is there, and how long until it begins.
exports.default = class Waiting extends TipsWindow {
  tipsPlace = 'Tip';
  isMenu = false;  // the keys that lead through menus lead the hero
  texts = {
    Hint: 'waiting.hint', Begin: 'waiting.begin', Rooms: 'rooms.title', Leave: 'waiting.leave',
    ...Object.fromEntries(greetings.map(number => [`Greetings/${number}`, `TeamLobby_ChatMsg_${number}`])),
  };
  clicks = {Begin: 'begin', Rooms: 'Rooms', Leave: 'leave'};

  setup() {
    super.setup();
    for (const [path, method] of Object.entries(this.clicks)) this.listen(path, () => this.click(method));
    for (const number of greetings) {
      const greet = () => this.greet(number - 1);
      this.find(`Greetings/${number}`).GetComponent(CS.Button).onClick.add(greet);
      this.listen(`Greetings/${number}`, greet);
    }
    this.hear = (event, id) => { if (event === 'OnShowTeamInfo') this.showDelay(id); };
    CS.JsManager.Instance.OnCsEvent.add(this.hear);
  }

  // Each button has a key of its own.
  listen(path, act) {
    const button = this.find(path), alone = new CS.Navigation();
    alone.mode = CS.Navigation.Mode.None;
    button.GetComponent(CS.Button).navigation = alone;
    button.GetComponent(CS.ButtonAction).OnClick.add(act);
  }

  open() {
    this.shown = null;
    this.find('Begin').gameObject.SetActive(false);
    super.open();
  }

  update(seconds) {
    super.update(seconds);
    this.showControls();
    if (!room()) return;
    const names = room().m_playerList.map(nameOf).join('\n'), {FightCount} = room();
    const title = FightCount > 0 ? fill('waiting.fight', FightCount) : translate('waiting.title');
    if (this.shown === title + names) return;
    this.shown = title + names;
    this.setText('Panel/Title', title);
    this.setText('Panel/Names', names);
    this.showBegin();
  }

  // To walk with, for who touches the screen
  showControls() {
    const hero = CS.BattleBase.Cur?.PlayerSelf, isTouched = Boolean(hero) && touch.isShown;
    if (isTouched === this.isTouched) return;
    this.isTouched = isTouched;
    for (const number of greetings) this.setText(`Greetings/${number}/Key`, isTouched ? '' : `<action=Shout${number}>`);
    if (isTouched) touch.show(hero);
    else touch.hide();
  }

  // From whom one comes close to, to the next server of fights
  showDelay(id) {
    const delays = [...room()?.m_playerList ?? []].find(({Id}) => Id === id)?.Delays ?? [];
    if (delays.length > 0) boardOf(id)?.SetPingInfo(Math.min(...[...delays].map(({DelayMs}) => DelayMs)));
  }

  // For the captain, once somebody of the team is here. They are marked.
  showBegin() {
    this.attempt(async () => {
      const mates = await team.mates();
      if (!room()) return;
      for (const {Id} of room().m_playerList) boardOf(Id)?.SetPrepareMark(mates.some(mate => mate.Id === Id) ? ready : nobody);
      this.find('Begin').gameObject.SetActive(mates.length > 0);
    });
  }

  greet(index) { room()?.SendInputCommand(greeting, CS.BattleUtils.GetFp2ForTS(index, 0), 1); }

  begin() { this.attempt(() => team.begin('ScenePvpBreed')); }

  async attempt(work) {
    try {
      await work();
    } catch (error) {
      if (this.isGone) return;  // answers may come later than the next scene
      console.info(error.message);
      this.tips.show(translate('services.broken'), 3);
    }
  }

  leave() { flow.enter('SceneLobby'); }

  onDestroy() {
    this.isGone = true;
    CS.JsManager.Instance?.OnCsEvent.remove(this.hear);
    touch.hide();
    super.onDestroy();
  }
};
