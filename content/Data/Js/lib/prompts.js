// What the icon that the player points at is about. The native side tells its kind, and the rest as JSON.

const oils = require('lib/oils');
const {translate} = require('lib/window');

const {UIManager} = CS.Moxa.UI;

const potential = 1, gift = 2, skill = 3, blessings = 4, plainText = 6;

const kinds = {
  [potential]: () => [{name: translate('glow'), text: translate('glow.text')}],
  [gift]: ({id}) => [{name: translate(`gift.${id}`), text: translate(`gift.${id}.text`)}],
  // Everybody strikes, jumps and dashes; the special skill is each hero's own.
  [skill]: ({ActorId, SkillGroup}) =>
    (SkillGroup === CS.PlayerSkillGroup.Skill1 ? [{name: translate(`skill.${ActorId}`), text: translate(`skill.${ActorId}.text`)}] : []),
  [blessings]: all => all.filter(({id}) => id > 0).map(({id, quality}) => oils.describe(CS.Xlsx.BlessQualityConf.Get(id, quality))),
  [plainText]: ({name, desc}) => [{name, text: desc}],
};

let shown;

function close() {
  shown = undefined;
  const windows = UIManager.Instance;
  if (windows?.FindWindow('Prompt')) windows.RecycleWindow('Prompt', true);
}

module.exports = {
  close,
  get shown() { return shown; },
  show(kind, json, icon) {
    const parts = kinds[kind]?.(JSON.parse(json)) ?? [];
    if (parts.length === 0) return close();
    shown = {parts, icon};
    if (!UIManager.Instance.FindWindow('Prompt')) UIManager.Instance.AcquireWindow('Prompt');
  },
};
