// Between two lamps of the fens: whoever lingers where it is lit is hunted, and sees where it goes on.

const {player} = require('lib/files');
const passages = require('lib/passages');
const {showTip} = require('lib/tips');
const {translate} = require('lib/window');

const {RestJump} = CS.EExploreDungeonRoomDetailType;  // who comes to drink is left alone
const shaft = 10;  // as wide at most: nobody else has room in it
const peace = 8, lull = 14;  // seconds on a way that is lit, until somebody hunts who goes there, and until others do
const watched = 2;  // lamps that burn before that
const done = 2;  // seconds, until one means to go on
const detour = 40;  // units, for which one rather travels

exports.Onward = class Onward {
  place;  // where it goes on
  quiet = 0;  // seconds since somebody was near, or it was dark
  isHunted = false;
  isGuided = false;

  constructor(mode) { this.mode = mode; }

  // Another lamp burns.
  begin() { this.isHunted = this.isGuided = false; }

  second(isBothered) {
    this.hunt(isBothered);
    this.guide();
  }

  // A long way back isn't an empty one, and nobody has to walk it who knows what the map does.
  hunt(isBothered) {
    const {mode} = this, [room] = mode.rooms, isAtSpring = mode.rooms.some(({RoomDetailType: kind}) => kind === RestJump);
    const isRestless = isBothered || isAtSpring || mode.offers.length > 0, due = this.isHunted ? lull : peace;
    this.quiet = isRestless ? 0 : room?.GlobalRect.width > shaft ? this.quiet + 1 : Math.min(this.quiet + 1, due - 1);
    if (this.quiet < due || mode.isOver || mode.wave < watched) return;
    this.quiet = 0;
    if (!this.isHunted) showTip(translate('fens.hunted'), 4);
    this.isHunted = true;
    mode.trials.hunt(mode);
  }

  // Also if a burning lamp is much nearer to the next one
  guide() {
    const {mode} = this, {WorldMgr: world} = mode.battle, here = world.CurrentRoom?.RoomId;
    this.place = undefined;
    if (this.quiet < done || mode.isOver || here === undefined) return;
    const next = passages.nearest(world, here, [...mode.dark].filter(id => !mode.isGuarded(id)));
    this.place = passages.door(world, here, passages.between(world, here, next.id)[1]);
    const gate = passages.nearest(world, next.id, [here, ...mode.lamps.keys()].filter(id => !mode.dark.has(id)));
    if (next.way - gate.way >= detour && !this.isGuided) this.offerTravel(gate.id);
  }

  // Unless something is left to see. Friends aren't taken along unasked.
  offerTravel(lamp) {
    const {mode} = this, {CurrentRoom: room} = mode.battle.WorldMgr;
    if (mode.signs.some(({x, y}) => room.GlobalRect.Contains(new CS.Vector2(x, y))) || !CS.Moxa.UI.UIManager.Instance.IsTopWindow('Fight', true)) return;
    this.isGuided = true;
    const tellOfMap = () => { if (!player().get('hasTravelled')) showTip(translate('fens.travel'), 6); };
    if (mode.isShared) return tellOfMap();
    const {x, y} = mode.lamps.get(lamp).position;
    mode.ask({text: 'fens.far', choices: [
      {text: 'fens.far.travel', isOpen: true, choose: () => mode.goTo(x, y + 0.05)},
      {text: 'fens.far.walk', isOpen: true, choose: tellOfMap},
    ]});
  }
};
