// The lives of those who play together: each in his colour, with what he calls and what has become of him.

const fight = require('lib/fight');
const seats = require('lib/seats');
const sounds = require('lib/sounds');
const {translate} = require('lib/window');

const number = CS.BattleUtils.GetFloatForTS;

const heights = {Status: 14, Member: 40};  // of life and name, above a head
const headRoom = 48, gap = 16;  // for both; to the next ones

const crowd = {x: 1.3, y: 1.5};  // from the own hero to who strikes from the same place
const shade = 0.45, pace = 0.1;  // of that one, so that what they fight isn't hidden; and how much he fades in a picture

const calls = /IconRoulette(\d)/;  // as the picture above somebody's head is named

// What he calls, while it stands above his head
function callOf({UIInfoBoard: board}) {
  if (!board?.Chat.activeSelf) return '';
  return calls.exec(board.Chat.transform.Find('icon').GetComponent(CS.Image).sprite?.name)?.[1] ?? '';
}

function fateOf({hero, member, isOwn}) {
  if (hero.PVPExit) return 'friend.free';
  if (member.netState !== 0) return 'friend.gone';
  if (member.isSilent) return 'friend.silent';
  if (hero.Attr.IsHPZero || hero.nearDeath) return 'friend.down';
  return !isOwn && fight.mode.choosing?.includes(hero) ? 'friend.chooses' : '';
}

// Whose names would lie on each other has his one row higher.
function spreadNames(boards) {
  const placed = [];
  for (const {transform: place} of boards) {
    const width = place.Find('Member/Name').GetComponent(CS.Label).preferredWidth;
    const near = placed.filter(other => {
      const {x, y} = place.InverseTransformPoint(other.place.position);
      return Math.abs(x) < (width + other.width) / 2 + gap && Math.abs(y) < headRoom;
    });
    let row = 0;
    while (near.some(other => other.row === row)) row++;
    placed.push({place, width, row});
    for (const [part, height] of Object.entries(heights)) place.Find(part).anchoredPosition = new CS.Vector2(0, height + row * headRoom);
  }
}

function isInCrowd({hero}) {
  const {mode} = fight, seen = mode.watched ?? mode.hero, {x, y} = hero.Position, {x: ownX, y: ownY} = seen.Position;
  return hero !== seen && !mode.isOver && mode.hasCompany([seen]) && Math.abs(x - ownX) < crowd.x && Math.abs(y - ownY) < crowd.y;
}

function thinOut(friend) {
  const {alpha: before = 1} = friend, alpha = isInCrowd(friend) ? Math.max(shade, before - pace) : Math.min(1, before + pace);
  if (alpha === before) return;
  friend.alpha = alpha;
  friend.hero.ActorModel?.Renderer?.SetAlpha(alpha);
}

exports.FriendsStatus = class FriendsStatus {
  constructor(place) {
    this.rows = Array.from({length: place.childCount}, (_, index) => {
      const row = place.GetChild(index);
      return {row, bar: row.Find('Bar/Left').GetComponent(CS.Image), word: row.Find('Word').GetComponent(CS.Label)};
    });
  }

  // How many rows there are
  open(players) {
    this.friends = players.slice(0, this.rows.length);
    this.rows.forEach(({row, bar}, index) => {
      const friend = this.friends[index];
      row.gameObject.SetActive(Boolean(friend));
      if (!friend) return;
      const name = row.Find('Name').GetComponent(CS.Label);
      seats.mark(row.Find('Mark'), friend.seat);
      name.text = friend.name;
      name.color = bar.color = seats.color(friend.seat);
    });
    this.told = [];
    return this.friends.length;
  }

  // Of those who fight
  get places() {
    const fighting = this.friends.filter(({hero, member}) => member.netState === 0 && !hero.Attr.IsHPZero);
    return fighting.map(({hero, name, seat}) => ({place: hero.Position, text: name, color: seats.color(seat)}));
  }

  colorOf(hero) {
    const friend = this.friends.find(one => one.hero === hero);
    return friend && seats.color(friend.seat);
  }

  update() {
    spreadNames(this.friends.map(({hero}) => hero.UIInfoBoard).filter(Boolean));
    if (this.show()) sounds.play('sfx_ui_03');
    if (!fight.mode.isArena) this.friends.forEach(thinOut);
  }

  // Whether somebody has begun to call
  show() {
    let isCalled = false;
    this.friends.forEach((friend, index) => {
      const {bar, word} = this.rows[index], {HP, MaxHp} = friend.hero.Attr, call = callOf(friend.hero), fate = fateOf(friend);
      bar.fillAmount = fate === 'friend.gone' ? 0 : number(HP) / number(MaxHp);
      const told = call ? `pause.shout${call}` : fate;
      if (told === this.told[index]) return;
      this.told[index] = told;
      word.text = told && translate(told);
      isCalled ||= call !== '';
    });
    return isCalled;
  }
};
