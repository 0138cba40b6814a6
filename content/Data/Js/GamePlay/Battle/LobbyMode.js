exports.default = class LobbyMode {};
