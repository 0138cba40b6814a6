// The script host's own companion.
exports.default = class TsManager {};
