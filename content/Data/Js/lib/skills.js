const seconds = value => CS.PvpDefine.GetFloatSafe(value);

module.exports = {
  picture(hero) {
    const first = CS.Xlsx.SkillActivate.All.find(({ActorId, Group}) => ActorId === hero && Group === CS.PlayerSkillGroup.Skill1);
    return first.Icon[0].Sprite;
  },

  // How much of its wait a chain of skills has left. Waits of less than a second are none.
  restOf(chain) {
    const total = chain ? seconds(chain.CoolDownTotal) : 0;
    return total > 1 ? seconds(chain.CoolDownRemain) / total : 0;
  },

  showCooldown(image, chain) { image.fillAmount = module.exports.restOf(chain); },
};
