// Where friends meet before a match, and again after it. One device carries it; the others come by its code.

const codec = require('lib/codec');
const base64 = require('lib/base64');
const heroes = require('lib/heroes');
const runs = require('lib/runs');
const {fill, plain} = require('lib/window');

const host = () => CS.FightSvrManager.Instance;
const hosts = '1';  // the seat of who has opened it

let calls = 0;  // to the host, that he may begin

function describeSelf() {
  const hero = heroes.shared();
  const {dark} = module.exports.isHost ? runs.brought() : {};  // lamps of the run that waits
  return {hero, coat: heroes.skinOf(hero), name: CS.PvpDefine.preparedData.playerName, dark: dark?.length, calls};
}
function present() { host().AboutPlayer = JSON.stringify(describeSelf()); }

// It is a peer's word.
function read(text) {
  try {
    const {hero, coat, name, dark: told, calls: count} = JSON.parse(base64.decode(text)), dark = Number.isInteger(told) ? told : undefined;
    const player = {name, dark, calls: Number.isInteger(count) ? count : 0};
    if (!heroes.all().includes(hero)) return player;
    return {hero, coat: heroes.skins(hero).includes(coat) ? coat : heroes.skins(hero)[0], ...player};
  } catch {
    return {};
  }
}

const seen = () => codec.decode('SeatRsp', host().LoungeAsSeen());

// As the match will
function dress(seats) {
  const members = seats.map(({seat, hero, coat}) =>
    Object.assign(new CS.PvpNetPlayerInfo(), {playerUid: seat, heroId: hero, skinId: heroes.skinId(hero, coat)}));
  CS.OnlineHeroes.DressApart(members);
  members.forEach(({heroId, skinId}, place) => { seats[place].coat = CS.PvpDefine.GetSkinName(heroId, skinId); });
}

module.exports = {
  get code() { return host().LoungeCode; },  // empty where this player isn't in one
  get friendsCode() { return host().FriendsCode(); },  // by which this player has joined somebody last
  get hasOwn() { return host().HasLounge(); },  // friends still have its code
  get isHost() { return seen().fighterId === hosts; },
  // Whether it is open now
  open() {
    present();
    return host().OpenLounge() !== '';
  },
  // With a match that waits for so many at once. The answer is the code.
  openFor: (scene, players) => host().HostFight(scene, players),
  // Why this code leads nowhere, or an empty text
  join(code) {
    present();
    return CS.FightSvrManager.JoinByCode(code);
  },
  // Whether it would lead somewhere
  isOpen: async code => await host().LookForLounge(code) === '',
  // Friends may have another one, which leads here no longer.
  takeNewCode() {
    const isNew = host().IsCodeNew;
    host().IsCodeNew = false;
    return isNew;
  },
  // Each second as long as this player stays. Who leads says what is to be played, and when it begins.
  visit(scene, begins) {
    present();
    return host().VisitLounge(scene, begins);
  },
  // Heard at the next visit
  callHost() { ++calls; },
  // While the player is elsewhere for a moment
  keepSeat: () => host().KeepSeat(),
  // By the host; the code leads that one here no longer.
  sendAway: seat => host().SendAway(seat),
  leave() {
    if (module.exports.isHost) host().CloseHosted();
    else host().LeaveLounge();
  },
  // As it was at the last visit
  get state() {
    const {fieldId, fighterId, exData, isPlaying, leaderId, seats: told} = seen(), own = Number(fighterId);
    const seats = told.map(({fighterId: id, state, userData, isLate}) => {
      const seat = Number(id), {name, ...player} = seat === own ? describeSelf() : read(userData);  // who perhaps chose a moment ago
      return {seat, state, isLate, ...player, name: plain(name) || fill('together.seat', seat)};
    });
    dress(seats.filter(({hero}) => hero));
    return {hasPart: fieldId !== '', isPlaying, scene: base64.decode(exData), own, leader: Number(leaderId) || 1, seats};
  },
};
