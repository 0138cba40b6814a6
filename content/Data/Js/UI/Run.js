// Before the fens and the stairwell: someone may have left them on the way, and whoever has lit all lamps of the fens can turn
// up their heat.

const dialog = require('lib/dialog');
const fight = require('lib/fight');
const {floorAt} = require('lib/floors');
const heat = require('lib/heat');
const heroes = require('lib/heroes');
const runs = require('lib/runs');
const {Window, fill, list, translate} = require('lib/window');

// Whom two at one screen play, and whom a team
const tellPair = pair => pair.map(({hero}, seat) => `${fill('together.seat', seat + 1)}: ${translate(`hero.${hero}`)}`).join('   ');
const tellTeam = team => list(team.map(({hero}) => translate(`hero.${hero}`)));
const tellHero = run => fill('run.hero', translate(`hero.${runs.heroOf(run)}`), runs.unpacked(run.oils).length);

function tellHeroes(run) {
  if (run.team) return tellTeam(run.team);
  return run.partner ? tellPair([run, run.partner]) : tellHero(run);
}

// How far somebody got, in what he has seen there.
function tellPlace({where, dark, lamp}) {
  if (dark) return fill('run.dark', dark.length);
  if (lamp) return fill('run.lamp', floorAt(lamp[1]) + 1);
  return where === 'stairwell' ? translate('run.stairs') : fill('run.left', translate(`place.${where}.Name`));
}

exports.default = class Run extends Window {
  texts = {'Panel/GoOn': 'run.on', Back: 'settings.back'};
  clicks = {'Panel/GoOn': 'goOn', 'Panel/Anew': 'anew', 'Panel/First': 'first', 'Panel/Second': 'second', Back: 'leave'};
  heats = ['Panel/First', 'Panel/Second'];

  open() {
    this.saved = runs.saved(fight.place);
    this.texts['Panel/Title'] = `lobby.${fight.place}`;
    this.texts['Panel/Anew'] = this.saved ? 'run.anew' : 'run.begin';
    this.find('Panel/GoOn').gameObject.SetActive(Boolean(this.saved));
    this.lead('Panel/Anew', !this.saved);
    for (const path of [...this.heats, 'Panel/Night', 'Panel/Gain']) this.find(path).gameObject.SetActive(fight.hasHeat && heat.isOpen());
    super.open();
  }

  showTexts() {
    super.showTexts();
    const won = fight.hasHeat ? heat.tellHardest(heroes.chosen()) : '', night = new heat.Heat();
    this.find('Panel/Won').gameObject.SetActive(Boolean(won));
    this.setText('Panel/Won', won);
    for (const path of ['Panel/Left', 'Panel/Heroes']) this.find(path).gameObject.SetActive(Boolean(this.saved));
    if (this.saved) {
      this.setText('Panel/Left', tellPlace(this.saved));
      this.setText('Panel/Heroes', tellHeroes(this.saved));
    }
    this.setText('Panel/Night', fill('heat.night', heat.nameNight(night.level)));
    this.setText('Panel/Gain', fill(fight.place === 'stairwell' ? 'heat.gain.tower' : 'heat.gain', night.grant(CS.EHeatEffectType.MoreEvent)));
    heat.kinds().forEach((kind, place) => {
      this.setText(this.heats[place], `${translate(`heat.${kind.Id}`)}   ${heat.levelOf(kind)} / ${kind.MaxLevel}`);
    });
  }

  first(step) { this.raise(0, step); }
  second(step) { this.raise(1, step); }
  raise(place, step) {
    heat.raise(heat.kinds()[place], step);
    this.showTexts();
  }

  goOn() {
    if (!runs.isKnown(this.saved)) return this.refuse();
    fight.goOnWith(this.saved);
    fight.goIn();
  }

  refuse() {
    console.warn(`A saved run has a hero who is unknown: ${this.saved.hero}`);
    dialog.ask(translate('run.unknown'));
  }

  async anew() {
    const hasOils = [this.saved, this.saved?.partner, ...this.saved?.team ?? []].some(one => one?.oils?.length > 0);
    if (hasOils && !await dialog.ask(translate('run.anew.ask'), translate('dialog.no'), true)) return;
    runs.forget(fight.place);
    fight.goIn();
  }

  back() { this.leave(); }
};
