// Events of a run: something asks for a choice. Tables tell what each choice needs, takes and gives.

const chance = require('lib/chance');
const oils = require('lib/oils');
const saves = require('lib/saves');
const {fill, translate} = require('lib/window');

const {
  BattleUtils, EDungeonRoomEventConditionType: Measure, EDungeonRoomEventConditionCompare: Compare, EDungeonRoomEventRewardType: Reward, Xlsx,
} = CS;
const absence = 5;  // other events, before a chest comes again
const whole = 10000;  // of the hero's life

const number = BattleUtils.GetFloatForTS;

const measures = {
  [Measure.Hpr]: ({hero}) => number(hero.Attr.HP) / number(hero.Attr.MaxHp) * whole,
  [Measure.San]: ({nerves}) => nerves.left,
  [Measure.BlessNum]: ({hero}) => oils.pack(hero).length,
};

const compares = {
  [Compare.BiggerThan]: (a, b) => a > b, [Compare.BiggerEqual]: (a, b) => a >= b,
  [Compare.LessThan]: (a, b) => a < b, [Compare.LessEqual]: (a, b) => a <= b,
};

const tell = (gain, by) => `${translate(gain)} ${Math.round(by) < 0 ? '−' : '+'}${Math.abs(Math.round(by))}`;

// They tell what `reader` has got or lost.
const rewards = {
  [Reward.HpRecover]({reader: {Attr: own}, team}, share) {
    const before = number(own.HP);
    for (const {Attr} of team) Attr.ChangeHPBy(BattleUtils.GetFpForTS(number(Attr.MaxHp) * share / whole));
    return tell('event.life', number(own.HP) - before);
  },
  [Reward.San]: ({nerves}, by) => nerves.change(by) || tell('event.nerves', by),
  [Reward.BlessQualityUp](mode) {
    const oil = mode.findOil();
    return oil ? oils.tellGain(oil) : '';
  },
};

// What a choice is known to take and to give, and how much of it at most: nobody gets more than he has room for.
const promises = {
  [Reward.HpRecover]: ({hero: {Attr}}, share) => {
    const most = number(Attr.MaxHp);
    return {what: 'event.life', by: Math.min(most * share / whole, most - number(Attr.HP)), most: most * share / whole};
  },
  [Reward.San]: ({nerves}, by) => ({what: 'event.nerves', by: Math.min(by, nerves.room), most: by}),
  [Reward.BlessQualityUp]: (mode, by) => ({what: 'event.oil', by, most: by}),
};

function promise(mode, {Rewards}) {
  const gains = Rewards.map(({Type, Num}) => promises[Type](mode, Num));
  return {gains, terms: gains.map(({what, by}, place) => tell(what, by) + (Rewards[place].Probability < 100 ? '?' : '')).join('   ')};
}

// What gives nothing isn't offered, and what gives less than half of what it could comes later.
const isVain = ({gains}) => gains?.length > 0 && gains.every(({by}) => Math.round(by) <= 0);
const rank = ({gains}) => (!gains?.length ? 2 : gains.some(({by, most}) => most > 0 && by >= most / 2) ? 0 : 1);
const sort = choices => choices.filter(one => !isVain(one)).sort((one, other) => rank(one) - rank(other));

const fits = mode => ({Type, Compare: how, CompareValue}) => compares[how](measures[Type](mode), CompareValue);

const chest = 3;  // stands where nothing else would
const pools = () => Xlsx.BreedDungeonEventPoolConf.All;

// None comes again before all have been met, also in the runs before.
function draw(met) {
  const others = pools().filter(({EventsPool}) => EventsPool !== chest), latest = met.filter(id => id !== chest).slice(1 - others.length);
  return chance.draw(others.filter(({EventsPool}) => !latest.includes(EventsPool)), () => 1).EventsPool;
}
const drawChest = met => (met.slice(-absence).includes(chest) ? draw(met) : chest);
const recent = () => saves.active().get('events', []);
const remember = met => saves.active().set('events', met.slice(-pools().length));

const prefab = id => `GamePlay/Map/Element/Prefab/Fens/Event${id}`;  // what one sees of it

// What a hero can choose. It is for all who go with him: {hero, team, nerves, findOil, reader, report}. The last two are for
// whom it is told, and how.
function ask(mode, id) {
  return {
    text: `event.${id}`,
    choices: pools().find(({EventsPool}) => EventsPool === id).Events.map(one => Xlsx.DungeonRoomEventConf.Get(one)).map(event => ({
      text: `event.choice.${event.Id}`,
      ...promise(mode, event),
      isOpen: event.Conditions.every(fits(mode)),
      choose() {
        const told = event.Rewards.filter(({Probability}) => BattleUtils.RandomRangeInt(0, 100) < Probability)
          .map(({Type, Num}) => rewards[Type](mode, Num)).filter(Boolean);
        if (told.length > 0) mode.report(told.join('   '), id);
      },
    })),
  };
}

module.exports = {draw, drawChest, recent, remember, prefab, ask, sort};
