const seconds = value => CS.PvpDefine.GetFloatSafe(value);

module.exports = {
  picture(hero) {
    const first = CS.Xlsx.SkillActivate.All.find(({ActorId, Group}) => ActorId === hero && Group === CS.PlayerSkillGroup.Skill1);
    return first.Icon[0].Sprite;
  },

  // How much of its wait a chain of skills has left. Nobody sees waits of less than a second.
  showCooldown(image, chain) {
    const total = chain ? seconds(chain.CoolDownTotal) : 0;
    image.fillAmount = total > 1 ? seconds(chain.CoolDownRemain) / total : 0;
  },
};
