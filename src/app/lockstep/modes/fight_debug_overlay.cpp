/*
 * Draws a debug panel over an online fight and fills it from the public state of LockStepManager.
 * Show is the entry point: it decides whether the panel can be seen, has Create build the objects
 * the first time, and then has Write renew the texts. Two of the buttons work the other way and
 * set flags in that same manager. The text pointers are filled by Create alone, so Write may run
 * only after it.
 */
#include "app/lockstep/modes/fight_debug_overlay.h"

#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "engine/core/format.h"
#include "engine/gfx/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/mesh_text.h"
#include "engine/ui/rect_transform.h"
#include "math/physics/physics_utility.h"
#include "math/physics/script_physics.h"

namespace zarn {

namespace {

const Color yellow{1, 0.92156863f, 0.015686275f, 1};

// In hundredths of the screen, from its upper left corner
struct Area {
  float left, top, width, height;
};

// Area counts downwards from the top while the anchors count upwards from the bottom, so the
// vertical edges are flipped. {4, 2, 9, 7} becomes the corners (0.04, 0.91) and (0.13, 0.98). With
// both offsets empty, the part follows its parent's size.
Ptr<GameObject> MakePart(GameObject& parent, const Area& area) {
  const Ptr<GameObject> part = GameObject::Create("Part", &parent.transform());
  const Vector2 from(area.left / 100, 1 - (area.top + area.height) / 100),
      to((area.left + area.width) / 100, 1 - area.top / 100);
  part->AddComponent<RectTransform>()->SetPlace(from, to, {}, {});
  return part;
}

Ptr<MeshText> MakeText(GameObject& parent, const Area& area, Color color) {
  const Ptr<MeshText> text = MakePart(parent, area)->AddComponent<MeshText>();
  text->SetFontSize(static_cast<float>(Screen::height() / 35));
  text->SetColor(color);
  // A button's label covers the whole button, so texts are kept out of the search for what the
  // pointer hits.
  text->raycastTarget = false;
  return text;
}

Ptr<MeshText> MakeButton(GameObject& parent, const Area& area, const std::string& name, const Delegate<void()>& press) {
  const Ptr<GameObject> part = MakePart(parent, area);
  part->AddComponent<Image>()->SetColor({0, 0, 0, 0.6f});
  part->AddComponent<Button>()->onClick.Add(press);
  const Ptr<MeshText> text = MakeText(*part, {0, 0, 100, 100}, Color::White());
  text->SetText(name);
  return text;
}

// The default covers 0 as well as codes not listed here, so an unexpected code shows as plain
// white.
Color ColorOfComparison(int32_t code) {
  switch (code) {
    case -1: return {1, 0, 0};
    case 1: return {0, 1, 0};
    case 2: return {0, 0, 1};
    default: return Color::White();
  }
}

}  // namespace

// Hiding only deactivates the objects, and a later call shows the same ones again. As long as
// nothing has been built, an unwanted panel costs no more than the checks. A missing clock counts
// as not ready, which is why Create and Write can use the instance without a check.
void FightDebugOverlay::Show(GameObject& scene, bool isWanted) {
  const Ptr<LockStepManager> clock = LockStepManager::Instance();
  const bool isReady = isWanted && clock && clock->IsAvailable();
  if (isReady && !screen) Create(scene);
  if (!screen) return;
  screen->SetActive(isReady);
  if (isReady) Write();
}

void FightDebugOverlay::Create(GameObject& scene) {
  screen = GameObject::Create("FightDebug", &scene.transform());
  screen->AddComponent<RectTransform>();
  screen->AddComponent<Canvas>()->SetOverrideSorting(true);
  MakeButton(*screen, {4, 2, 9, 7}, "攻受击盒", {});
  receiving = MakeButton(*screen, {14, 2, 9, 7}, "", [] {
    // The manager is looked up at each press and not captured, so the button holds no pointer to
    // one that may be gone. The new value shows when Write next runs.
    bool& isReceiving = LockStepManager::Instance()->m_receiveMsg;
    isReceiving = !isReceiving;
  });
  MakeButton(*screen, {4, 10, 9, 7}, "比较日志", [] { LockStepManager::Instance()->m_sendLogMsg = true; });
  state = MakeText(*screen, {4, 20, 65, 8}, yellow);
  comparison = MakeText(*screen, {4, 28, 50, 5}, Color::White());
  counts = MakeText(*screen, {4, 33, 50, 5}, comparison->color());
}

void FightDebugOverlay::Write() {
  const LockStepManager& clock = *LockStepManager::Instance();
  receiving->SetText(Format("网络消息 {0}", clock.m_receiveMsg));
  state->SetText(Format(" LogicFrame = {0} MaxFrame = {1} Cache = {2}\n Input Send Delay = {3} Ping = {4}",
                        clock.m_logicFrame, clock.m_maxFrameNum, clock.PendingLogicFrameCount(), clock.m_lastInputSendDelay,
                        clock.GetNetPing()));
  comparison->SetText("比较结果: " + clock.m_compareResultStr);
  comparison->SetColor(ColorOfComparison(clock.m_compareResultCode));
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // Between battles the counts keep their last text and colour, while the lines above go on
  // changing.
  if (!battle) return;
  counts->SetText(Format("物理数量: {0} Actor数量：{1} Bullet数量：{2}", PhysicsUtility::ScriptWorld().BodyCount(),
                         battle->PlayerObjMgr->ActorList.Count(), battle->BulletMgr->BulletList.Count()));
  counts->SetColor(comparison->color());
}

}  // namespace zarn
