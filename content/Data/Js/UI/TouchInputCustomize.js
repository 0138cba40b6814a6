const {Window} = require('lib/window');

// The window itself arranges the controls; this only writes its texts.
exports.default = class TouchInputCustomize extends Window {
  isMenu = false;
  texts = {
    'Panel/Title': 'layout.title', 'Panel/Hint': 'layout.hint', 'Panel/ScaleLabel': 'layout.scale', 'Panel/AlphaLabel': 'layout.alpha',
    'Panel/ButtonLooks/Round': 'layout.round', 'Panel/ButtonLooks/Square': 'layout.square',
    'Panel/DirectionLooks/Stick': 'layout.stick', 'Panel/DirectionLooks/Cross': 'layout.dpad',
    'Panel/Zones/XLabel': 'layout.zone.x', 'Panel/Zones/YLabel': 'layout.zone.y', 'Panel/Fixed/FixedStick': 'layout.fixed',
    'Panel/Restore': 'layout.restore', 'Panel/Back': 'layout.back',
  };

  setup() {
    super.setup();
    for (const axis of ['X', 'Y']) this.find(`Panel/Zones/${axis}`).GetComponent(CS.Slider).maxValue = 95;
  }

  back() { this.leave(); }
};
