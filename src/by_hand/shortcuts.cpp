/*
 * Holds JavaScript function expressions that change a fight or enter one, each to be called with
 * words as arguments. pourOil, sendFoe and goToRoom take the hero from `mode` of 'lib/fight', so a
 * fight must be running before them. wishForRoom patches a prototype instead and acts on layouts
 * made after it.
 */
#include "by_hand/shortcuts.h"

namespace zarn::shortcuts {

// Without a question about runs that were left, or how hard it is to be
const char* const enter = R"js(place => {
  const fight = require('lib/fight');
  fight.enter(place);
  if (CS.Moxa.UI.UIManager.Instance.FindWindow('Run')) fight.goIn();
})js";

// The words may arrive as text, so they become numbers before the strict comparison: "2" === 2 is
// false.
const char* const pourOil = R"js((id, level = 1) => {
  const oil = CS.Xlsx.BlessQualityConf.All.find(({Id, Quality}) => Id === Number(id) && Quality === Number(level));
  if (!oil) throw new Error(`there is no oil ${id} of level ${level}`);
  require('lib/oils').pour(require('lib/fight').mode.hero, oil);
})js";

// It thinks as it does where it is drawn from a pool.
const char* const sendFoe = R"js((id, ahead = 3) => {
  const {Xlsx} = CS, {hero} = require('lib/fight').mode, {x, y} = hero.Position, way = CS.BattleUtils.GetFloatForTS(hero.DirFp);
  if (!Xlsx.MonsterConfig.All.some(({Id}) => Id === Number(id))) throw new Error(`there is no foe ${id}`);
  const mind = Xlsx.MonsterInExploreConfig.All.find(({MonsterId}) => MonsterId === Number(id))?.AiRes ?? '';
  require('lib/foes').spawn(Number(id), {x: x + way * ahead, y}, -way, mind);
})js";

// Each call wraps the layOut it finds, so after two wishes a world must satisfy both.
const char* const wishForRoom = R"js(name => {
  const {prototype: mode} = require('GamePlay/Battle/FensMode').default, {layOut} = mode;
  mode.layOut = function () {
    for (let tries = 0; tries < 300; ++tries) {
      const rooms = layOut.call(this);
      if ([...rooms].some(({ModelRes}) => ModelRes.startsWith(name))) return rooms;
    }
    throw new Error(`none of 300 worlds has a room ${name}`);
  };
})js";

// Without a TransPoint the hero lands at 4, 2 within the room: one whose rectangle starts at 100,
// 20 puts him at 104, 22.05.
const char* const goToRoom = R"js(name => {
  const {battle, hero} = require('lib/fight').mode, room = [...battle.WorldMgr.Stages].find(stage => stage.name.startsWith(name));
  const point = [...room.ModelBrief.GetMapObjsByType(CS.MapObjectType.TransPoint)][0] ?? {x: 4, y: 2};
  hero.PositionFp = CS.BattleUtils.GetFp2ForTS(room.GlobalRect.x + point.x, room.GlobalRect.y + point.y + 0.05);
  battle.CameraDirector.TeleportToTarget();
})js";

const char* const joinRoom = R"js(async code => {
  const refusal = await require('lib/lounge').join(code);
  if (refusal) throw new Error(refusal);
  require('lib/together').enter();
})js";

}  // namespace zarn::shortcuts
