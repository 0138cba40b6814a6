// Small JSON files of this device and of the player who is signed in. Only this device can read them.

const {AssetManagerBase, RecordFile} = CS.Moxa.Asset;

class DataFile {
  constructor(path) {
    this.path = path;
    this.values = JSON.parse(RecordFile.Read(path, CS.Moxa.Util.Salt) ?? '{}');
  }

  get(key) { return this.values[key]; }

  set(key, value) {
    if (this.values[key] === value) return;
    this.values[key] = value;
    this.save();
  }

  save() { RecordFile.Write(this.path, JSON.stringify(this.values), CS.Moxa.Util.Salt); }
}

const open = new Map();

function file(path) {
  if (!open.has(path)) open.set(path, new DataFile(path));
  return open.get(path);
}

module.exports = {
  DataFile,
  game: () => file(AssetManagerBase.GetWritablePath('GameData')),
  player: () => file(AssetManagerBase.TryMakeAccountWritablePath('PlayerData')),
};
