const seconds = value => CS.PvpDefine.GetFloatSafe(value);

module.exports = {
  // How much of its wait a chain of skills has left. Nobody sees waits of less than a second.
  showCooldown(image, chain) {
    const total = chain ? seconds(chain.CoolDownTotal) : 0;
    image.fillAmount = total > 1 ? seconds(chain.CoolDownRemain) / total : 0;
  },
};
