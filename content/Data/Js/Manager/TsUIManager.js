// The window manager's own companion.
exports.default = class TsUIManager {};
