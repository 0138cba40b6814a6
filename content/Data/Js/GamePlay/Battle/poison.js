// Poison takes one room of the arena after the other, that of the way out last. Maps and tips tell before it comes.

const {fill} = require('lib/window');

const times = [45, 100, 130, 170];  // in seconds. Once the way out opens, there is time to get there from anywhere
const notice = 15;                  // seconds before
const damage = 4;                   // a second
const reminder = 3;                 // seconds, for who stays in it

const {BattleUtils, Color, PvpDefine} = CS;

// Of rooms on the map, which are drawn in a pale grey
const clean = new Color(0.35, 0.75, 0.68, 1), poisoned = new Color(0.78, 0.4, 1, 1);

const tell = key => PvpDefine.ShowOneLineTip(fill(key, notice));

exports.Poison = class Poison {
  constructor(world) {
    const rooms = world.Stages, {x, y} = rooms[BattleUtils.RandomRangeInt(0, rooms.length)].transform.position;
    const farness = ({transform: {position}}) => Math.abs(position.x - x) + Math.abs(position.y - y);
    this.world = world;
    this.clean = rooms.sort((a, b) => farness(b) - farness(a));  // in the order in which it takes them
  }

  // It is the last one to be taken.
  spare(room) { this.clean = [...this.clean.filter(other => other !== room), room]; }

  // `own` is the hero who is told about it.
  second(seconds, heroes, own) {
    const [next] = this.clean, left = times[times.length - this.clean.length] - seconds;
    if (left === notice) this.announce(next, own);
    if (left === 0) this.take(next);
    for (const hero of heroes.filter(one => this.hasReached(one))) {
      BattleUtils.ActorDirectDamage(null, hero, BattleUtils.GetFpForTS(damage), CS.EAttrElementType.None);
      if (hero === own && seconds % reminder === 0) tell('arena.poisoned');
    }
  }

  hasReached(hero) { return this.world.FindRoomByPos(hero.PositionFp)?.PoisonState === 2; }

  announce(room, own) {
    this.threatened = room;
    this.map?.SetRoomTintColor(room.RoomId, poisoned, true);
    tell(this.world.FindRoomByPos(own.PositionFp) === room ? 'arena.poisonHere' : 'arena.poisonComes');
  }

  take(room) {
    this.clean.shift();
    this.threatened = undefined;
    room.CreatePoison();
    this.map?.SetRoomTintColor(room.RoomId, poisoned, false);
  }

  showOn(map) {
    this.map = map;
    for (const room of this.clean) map.SetRoomTintColor(room.RoomId, clean, false);
  }
};
