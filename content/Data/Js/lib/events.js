// Events of a run: something asks for a choice. Tables tell what each choice needs, takes and gives.

const {draw} = require('lib/chance');
const oils = require('lib/oils');
const {translate} = require('lib/window');

const {
  BattleUtils, EDungeonRoomEventConditionType: Measure, EDungeonRoomEventConditionCompare: Compare, EDungeonRoomEventRewardType: Reward, Xlsx,
} = CS;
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

const tell = (gain, by) => `${translate(gain)} ${by > 0 ? '+' : '−'}${Math.abs(Math.round(by))}`;

// They tell what the hero has got or lost.
const rewards = {
  [Reward.HpRecover]({hero, team}, share) {
    const before = number(hero.Attr.HP);
    for (const {Attr} of team) Attr.ChangeHPBy(BattleUtils.GetFpForTS(number(Attr.MaxHp) * share / whole));
    return tell('event.life', number(hero.Attr.HP) - before);
  },
  [Reward.San]: ({nerves}, by) => nerves.change(by) || tell('event.nerves', by),
  [Reward.BlessQualityUp]({hero, team}) {
    const [oil] = oils.offer(hero);
    if (!oil) return '';
    for (const one of team) oils.pour(one, oil);
    const {name, level} = oils.describe(oil);
    return `${name}, ${level}`;
  },
};

const fits = mode => ({Type, Compare: how, CompareValue}) => compares[how](measures[Type](mode), CompareValue);

// What the mode's hero can choose, of one of the pools.
function ask(mode, id) {
  const all = [...Xlsx.BreedDungeonEventPoolConf.All], pool = all.find(({EventsPool}) => EventsPool === id) ?? draw(all, () => 1);
  return {
    text: `event.${pool.EventsPool}`,
    choices: [...pool.Events].map(id => Xlsx.DungeonRoomEventConf.Get(id)).map(event => ({
      text: `event.choice.${event.Id}`,
      isOpen: [...event.Conditions].every(fits(mode)),
      choose() {
        const told = [...event.Rewards].filter(({Probability}) => BattleUtils.RandomRangeInt(0, 100) < Probability)
          .map(({Type, Num}) => rewards[Type](mode, Num)).filter(Boolean);
        if (told.length > 0) CS.Moxa.UI.UIManager.Instance.ShowTips(told.join('   '), 5);
      },
    })),
  };
}

module.exports = {ask};
