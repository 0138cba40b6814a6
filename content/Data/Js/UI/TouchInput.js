const {showCooldown} = require('lib/skills');

// What the controls don't show by themselves.
exports.default = class TouchInput {
  setup() {
    this.surface = this.component.transform.Find('Surface');
    this.map = CS.Moxa.UI.UIManager.Instance.FindWindow('Fight').transform.Find('MinimapWidget').GetComponent(CS.WorldMinimap);
    const skill = this.surface.Find('Skill');
    this.button = skill.GetComponent(CS.VirtualButtonSkill);
    this.ring = skill.Find('Cooldown').GetComponent(CS.Image);
  }

  update() {
    this.surface.gameObject.SetActive(!this.map.IsOpenMap);
    showCooldown(this.ring, this.button.Player?.SkillMgr?.m_SkChains[CS.PlayerSkillGroup.Skill1]);
  }
};
