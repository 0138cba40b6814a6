// Small JSON files of this device and of the player who is signed in. Other windows of the game may change them, too.

const {AssetManagerBase, RecordFile} = CS.Moxa.Asset;
const {Util} = CS.Moxa;

// What was saved, as far as it is of the same kind as the usual value: a player may have changed it.
const kindOf = value => (Array.isArray(value) ? 'list' : value === null ? 'nothing' : typeof value);
function fit(saved, usual) {
  if (kindOf(saved) !== kindOf(usual)) return usual;
  if (kindOf(usual) !== 'object') return saved;
  return {...saved, ...Object.fromEntries(Object.entries(usual).map(([name, value]) => [name, fit(saved[name], value)]))};
}

class DataFile {
  constructor(path) {
    this.path = path;
    this.known = RecordFile.Read(path, Util.Salt) ?? '';  // what it held when it was last seen
    this.values = JSON.parse(this.known || '{}');
    this.mark = RecordFile.Mark(path);
  }

  get(key, usual) {
    const saved = this.refresh().values[key] ?? undefined;
    return usual === undefined ? saved : fit(saved, usual);
  }

  set(key, value) {
    this.refresh();
    if (this.values[key] === value) return;
    this.values[key] = value;
    this.save();
  }

  refresh() {
    if (this.mark !== RecordFile.Mark(this.path)) this.save();
    return this;
  }

  // What others have saved meanwhile comes along. What can't be saved now goes with the next change.
  save() {
    const text = JSON.stringify(this.values), kept = RecordFile.Write(this.path, text, Util.Salt, this.known, 1);
    if (kept) this.known = kept;
    if (kept && kept !== text) this.values = JSON.parse(kept);
    this.mark = RecordFile.Mark(this.path);
  }
}

const open = new Map();

function file(path) {
  if (!open.has(path)) open.set(path, new DataFile(path));
  return open.get(path);
}

module.exports = {
  DataFile,
  game: () => file(AssetManagerBase.GetWritablePath('GameData')),
  player: () => file(AssetManagerBase.TryGetAccountWritablePath('PlayerData')),
};
