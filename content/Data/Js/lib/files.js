// Small JSON files of this device and of the player who is signed in. Other windows of the game may change them, too.

const {AssetManagerBase, RecordFile} = CS.Moxa.Asset;
const {Util} = CS.Moxa;

class DataFile {
  constructor(path) {
    this.path = path;
    this.known = RecordFile.Read(path, Util.Salt) ?? '';  // what it held when it was last seen
    this.values = JSON.parse(this.known || '{}');
    this.mark = RecordFile.Mark(path);
  }

  get(key) {
    return this.refresh().values[key] ?? undefined;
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
