// Reads the quality that the player has chosen; at the first start the device decides.
exports.default = class TsRenderManager {
  awake() { CS.ZarnRenderAsset.Current?.Load(); }
};
