const {showCooldown} = require('lib/skills');

// What the controls don't show by themselves.
exports.default = class TouchInput {
  setup() {
    const skill = this.component.transform.Find('Surface/Skill');
    this.button = skill.GetComponent(CS.VirtualButtonSkill);
    this.ring = skill.Find('Cooldown').GetComponent(CS.Image);
  }

  update() {
    showCooldown(this.ring, this.button.Player?.SkillMgr?.m_SkChains[CS.PlayerSkillGroup.Skill1]);
  }
};
