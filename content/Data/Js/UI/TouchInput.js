const fight = require('lib/fight');
const {showCooldown} = require('lib/skills');
const {StandBack} = require('lib/stand_back');

const buttons = ['Attack', 'Skill', 'Jump', 'Dash'], looks = ['Circle', 'Hexagon'];

// What the controls don't show by themselves.
exports.default = class TouchInput {
  setup() {
    const surface = this.component.transform.Find('Surface'), skill = surface.Find('Skill');
    this.standBack = new StandBack(buttons.flatMap(button => looks.map(look => surface.Find(`${button}/${look}`))));
    this.button = skill.GetComponent(CS.VirtualButtonSkill);
    this.ring = skill.Find('Cooldown').GetComponent(CS.Image);
  }

  update(seconds) {
    const {mode} = fight;
    if (mode?.hero && !mode.isLeft) this.standBack.update(seconds, mode);
    showCooldown(this.ring, this.button.Player?.SkillMgr?.m_SkChains[CS.PlayerSkillGroup.Skill1]);
  }
};
