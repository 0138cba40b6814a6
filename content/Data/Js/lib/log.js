// Entries of scripts, filtered by tag before their text is made.

const {LogTool, LogLevel} = CS.Moxa.Debug;

let tags;

const writer = level => (tag, ...parts) => {
  if (!tags || tags.Enabled(tag, level)) LogTool.DoLog(level, tag, parts.join(' '));
};

module.exports = {
  debug: writer(LogLevel.Debug),
  info: writer(LogLevel.Info),
  warning: writer(LogLevel.Warning),
  error: writer(LogLevel.Error),
  install() {
    globalThis.RebuildTags = () => { tags = LogTool.Tags; };
  },
};
