// Devices of a run help a few times.

const {translate} = require('lib/window');

const {BattleUtils, EBreedDungeonDeviceType: Type, Xlsx} = CS;

const number = BattleUtils.GetFloatForTS;
const worth = 0.4;  // of what it gives; for less nobody stops at it

const helps = {
  [Type.RecoverHp]({team}, share) {
    for (const {Attr} of team) Attr.ChangeHPBy(BattleUtils.GetFpForTS(number(Attr.MaxHp) * share));
  },
  [Type.RecoverSan]: ({nerves}, share) => nerves.change(100 * share),
};

// Whether it can help, and how much
const needs = {
  [Type.RecoverHp]: ({team}, share) => team.some(({Attr}) => number(Attr.HP) <= number(Attr.MaxHp) * (1 - share * worth)),
  [Type.RecoverSan]: ({nerves}, share) => nerves.room >= 100 * share * worth,
};
const terms = {
  [Type.RecoverHp]: ({hero}, share) => `${translate('event.life')} +${Math.round(number(hero.Attr.MaxHp) * share)}`,
  [Type.RecoverSan]: (mode, share) => `${translate('event.nerves')} +${100 * share}`,
};

exports.Device = class Device {
  constructor(id, left) {
    this.row = Xlsx.BreedDungeonDeviceConf.Get(id);
    this.left = left ?? this.row.SelectCount;
  }

  isNeeded(mode) { return this.left > 0 && needs[this.row.Type](mode, this.row.RecoverValue); }

  ask(mode) {
    return {
      text: `device.${this.row.DeviceId}`,
      choices: [
        {text: 'device.use', values: [this.left], terms: terms[this.row.Type](mode, this.row.RecoverValue), isOpen: this.left > 0, choose: () => this.use(mode)},
        {text: 'device.leave', isOpen: true, choose() {}},
      ],
    };
  }

  use(mode) {
    this.left--;
    helps[this.row.Type](mode, this.row.RecoverValue);
  }
};
