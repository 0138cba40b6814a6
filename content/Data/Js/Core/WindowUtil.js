const {showTip} = require('lib/tips');

exports.default = {QueueMessages: showTip};
