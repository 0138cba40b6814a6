// Devices of a run help a few times.

const {BattleUtils, EBreedDungeonDeviceType: Type, Xlsx} = CS;

const number = BattleUtils.GetFloatForTS;

const helps = {
  [Type.RecoverHp]({team}, share) {
    for (const {Attr} of team) Attr.ChangeHPBy(BattleUtils.GetFpForTS(number(Attr.MaxHp) * share));
  },
  [Type.RecoverSan]: ({nerves}, share) => nerves.change(100 * share),
};

exports.Device = class Device {
  constructor(id, left) {
    this.row = Xlsx.BreedDungeonDeviceConf.Get(id);
    this.left = left ?? this.row.SelectCount;
  }

  ask(mode) {
    return {
      text: `device.${this.row.DeviceId}`,
      choices: [
        {text: 'device.use', values: [this.left], isOpen: this.left > 0, choose: () => this.use(mode)},
        {text: 'device.leave', isOpen: true, choose() {}},
      ],
    };
  }

  use(mode) {
    this.left--;
    helps[this.row.Type](mode, this.row.RecoverValue);
  }
};
