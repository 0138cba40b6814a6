const dialog = require('lib/dialog');
const fight = require('lib/fight');
const flow = require('lib/flow');
const lastBlow = require('lib/last_blow');
const lounge = require('lib/lounge');
const {clock} = require('lib/practice');
const seats = require('lib/seats');
const sounds = require('lib/sounds');
const {showTip} = require('lib/tips');
const together = require('lib/together');
const touch = require('lib/touch');
const {Interruption, fill, translate} = require('lib/window');

const aside = 545;   // the middle of the picture
const looks = {usual: {title: 160, spacing: 30, margin: 71}, tight: {title: 100, spacing: 14, margin: 28}};  // of the panel
const highest = 930, edge = 540;  // of the picture
const leaveAt = -352;  // from its middle to the button, whatever is told above: who knows the way presses none of the others
const centred = 1;   // as far from it the hero still stands in it, in units

// The picture closes in on the hero. Who played along stands beside him, or what is worth a look, or whom he fought last falls
// in front of him. Who has lost is seen no more, but the boss is.
function besideFight({battle, hero, partner, players = [], sight, boss, isWon}) {
  const offsetOf = ({Position: {x}}) => x - battle.CameraDirector.MainCamera.transform.position.x;
  if (boss && !isWon) return offsetOf(boss) > 0 ? -aside : aside;
  const friend = partner ?? players.find(({isOwn}) => !isOwn)?.hero, beside = friend?.Position ?? sight?.position;
  const company = beside ? beside.x - hero.Position.x : hero.Dir;
  const offset = offsetOf(hero);
  return (Math.abs(offset) > centred ? offset : company) > 0 ? -aside : aside;
}

// Through the fens one goes anew, without the lamps and the oils that one had, unless only the last lamp is left.
function onward() {
  if (fight.leadsOn) return 'fight.on';
  if (fight.wayBack) return 'fens.back';
  if (fight.hasLuggage) return 'fight.againWithOils';
  return fight.place === 'fens' ? 'run.anew' : 'fight.again';
}

function tellDeeds({hero, name, seat, isOwn}) {
  const {hits, damage} = fight.mode.deedsOf(hero), whose = isOwn ? translate('fight.you') : name;
  const told = fill(hits === 1 ? 'fight.deedsOfOneHit' : 'fight.deeds', whose, translate(`hero.${hero.BaseID}`), hits, damage);
  return seat ? seats.tint(told, seat) : told;
}

exports.default = class Result extends Interruption {
  texts = {'Panel/Lobby': 'fight.lobby'};
  clicks = {'Panel/Again': 'again', 'Panel/Lobby': 'lobby'};

  open() {
    sounds.play(fight.mode.isWon ? 'sfx_window_won' : 'sfx_window_lost');
    this.texts['Panel/Title'] = fight.mode.isWon ? 'fight.won' : fight.mode.isForsaken ? 'forsaken.title' : 'fight.lost';
    const {isWithOthers} = fight.mode;
    this.find('Panel/Again').gameObject.SetActive(isWithOthers ? lounge.code !== '' : !fight.isTowerLit);
    this.texts['Panel/Again'] = isWithOthers ? 'together.again' : onward();
    fight.mode.leaveRoom?.();
    super.open();
    touch.hide();
    showTip('', 0);  // it would shine out from below
  }

  showTexts() {
    super.showTexts();
    const {summary, record, players = [], isArena, isWon, isForsaken, tale = []} = fight.mode;
    const fighters = isArena || players.length < 2 ? [] : players;
    this.setText('Panel/Count', `${summary ?? `${fight.progress}   ${clock(fight.mode.seconds)}`}`.trim());
    this.tell('Panel/Reason', isWon || isArena || isForsaken ? [] : lastBlow.tell(fight.mode));
    this.tell('Panel/Deeds', [...fighters.map(tellDeeds), ...tale]);
    this.tell('Panel/Best', [record || fight.news]);
    this.told = together.absence.news;
    this.tell('Panel/Room', [this.told]);
    if (this.layOut(looks.usual) > highest) this.layOut(looks.tight);
  }

  // Friends may come back to their room meanwhile.
  update() {
    super.update();
    if (together.absence.news !== this.told && !fight.mode.isLeft) this.showTexts();
  }

  // The answer is how high the panel is. It grows upwards, as far as there is room.
  layOut({title, spacing, margin}) {
    const panel = this.find('Panel'), resize = (place, height) => { place.sizeDelta = new CS.Vector2(place.sizeDelta.x, height); };
    resize(panel.Find('Title'), title);
    panel.GetComponent(CS.VerticalLayoutGroup).spacing = spacing;
    const parts = Array.from({length: panel.childCount}, (_, at) => panel.GetChild(at)).filter(({gameObject}) => gameObject.activeSelf);
    const height = parts.reduce((sum, {sizeDelta}) => sum + sizeDelta.y + spacing, 2 * margin - spacing);
    resize(panel, height);
    const belowLeave = margin + panel.Find('Lobby').sizeDelta.y / 2;
    panel.anchoredPosition = new CS.Vector2(besideFight(fight.mode), Math.min(leaveAt - belowLeave + height / 2, edge - height / 2));
    return height;
  }

  // As high as its rows, and gone without any.
  tell(path, rows) {
    const place = this.find(path), text = rows.filter(Boolean).join('\n');
    place.gameObject.SetActive(text !== '');
    this.setText(path, text);
    place.sizeDelta = new CS.Vector2(place.sizeDelta.x, place.GetComponent(CS.Label).preferredHeight);
  }

  async again() {
    if (fight.mode.isAlone) return fight.mode.repeat();
    if (fight.mode.isShared) return together.goBack();
    if (!fight.leadsOn) fight.tryAgain();
    else if (await this.chooseWay()) fight.goOn();
    else return;
    flow.enter('SceneFight');
  }
  async lobby() {
    await this.chooseWay();
    flow.enter('SceneLobby');
  }

  // Only one way down is kept.
  async chooseWay() {
    if (!fight.hasOtherWay) return true;
    const isTaken = await dialog.ask(translate('run.descend.ask'), translate('dialog.no'), true);
    if (isTaken) fight.takeOtherWay();
    return isTaken;
  }
  back() { this.lobby(); }
};
