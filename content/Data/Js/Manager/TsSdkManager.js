// The account manager's own companion.
exports.default = class TsSdkManager {};
