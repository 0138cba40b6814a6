exports.default = class TsConfigDataManager {};
