// Small JSON files of this device and of the player who is signed in. Only this device can read them.

const {AssetManagerBase} = CS.Moxa.Asset;

// What can't be read counts as nothing: the player loses a file, not the game.
function read(path) {
  try {
    const values = JSON.parse(AssetManagerBase.ReadString(path, CS.Moxa.Util.Salt) || '{}');
    if (values?.constructor === Object) return values;
  } catch {}
  console.warn(`${path} is broken; it begins anew.`);
  return {};
}

class DataFile {
  constructor(path) {
    this.path = path;
    this.values = read(path);
  }

  get(key) { return this.values[key]; }

  set(key, value) {
    if (this.values[key] === value) return;
    this.values[key] = value;
    this.save();
  }

  save() { AssetManagerBase.WriteString(this.path, JSON.stringify(this.values), CS.Moxa.Util.Salt); }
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
