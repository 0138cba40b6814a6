// The film manager's own companion.
exports.default = class TsCinemaManager {};
