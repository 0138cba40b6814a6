const saves = require('lib/saves');

exports.default = class TsDataSaveManager {
  awake() {
    this.saves = saves;
  }
};
