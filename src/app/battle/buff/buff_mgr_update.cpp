// The buffs' frame, and what they add up to.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_logic.h"
#include "app/battle/buff/buff_mgr_impl.h"
#include "app/battle/player/player_obj.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr Fp fullStackBar = 10000;
constexpr int maxHeadLines = 3;

// Only a caster that is a player and has no hit points left counts. If Caster() gives none, the
// buff runs on.
bool HasLostCaster(const Buff& buff) {
  const Ptr<ActorBase> caster = buff.Config && buff.Config->StopCond.EndOnCasterDie ? buff.Caster() : nullptr;
  return caster && caster->AsPlayer() && caster->Attr->IsHPZero();
}

}  // namespace

// The order matters. Queued buffs come in first and so already advance by this frame's time.
// EndBuffs can itself ask for new sums, so it runs before m_AttrNeedRefresh is tested, and the
// actor is told only once the sums are right. Destroyed buffs are dropped last, when no step walks
// the list any more.
void BuffMgr::Update(DeltaTimeAndScale dt) {
  m_AttrNeedRefresh |= RunQueue();
  m_AttrNeedRefresh |= AdvanceBuffs(dt.m_DeltaTime);
  const bool hasEnded = EndBuffs();
  if (m_AttrNeedRefresh) refreshAttr();
  if (hasEnded) buffChangedPostRefresh();
  refreshOutputStatusPerFrame();
  DropDestroyed();
}

bool BuffMgr::RunQueue() {
  if (m_BuffAddQueue.empty()) return false;
  // Adding a buff may queue others. The size is read anew, so these are added in the same run, and
  // the parameters are copied because the queue can grow meanwhile.
  for (size_t i = 0; i < m_BuffAddQueue.size(); ++i) {
    const BuffStartParam param = m_BuffAddQueue[i];
    AddBuff(param);
  }
  m_BuffAddQueue.clear();
  // True even if every buff was refused, which costs no more than one needless refresh.
  return true;
}

bool BuffMgr::AdvanceBuffs(Fp dt) {
  bool changesAttr = false;
  for (size_t i = 0; i < m_BuffList.size(); ++i) {
    const Ref<Buff> buff = m_BuffList[i];
    // A change counts only for buffs that take part in the sums; the others never cause a refresh
    // here.
    if (!buff->Destroyed && buff->Update(dt)) changesAttr |= buff->HasLogicFlag(BuffLogicFlag::AttrCalc);
  }
  return changesAttr;
}

bool BuffMgr::EndBuffs() {
  bool hasEnded = false;
  const int32_t firstNew = s_BuffUniqueIdGen;  // what the ends bring stays this frame: it might come again and again
  for (size_t i = 0; i < m_BuffList.size(); ++i) {
    const Ref<Buff> buff = m_BuffList[i];
    // If the next id is 12 when this starts, buffs from 12 on are left for the next frame, even
    // when they have already ended.
    if (buff->Destroyed || buff->UniqueAutoId >= firstNew || !(buff->IsEnded() || HasLostCaster(*buff))) continue;
    LogFormat("remove buff: {0}", *buff);
    buff->Terminate(true);
    m_AttrNeedRefresh |= buff->HasLogicFlag(BuffLogicFlag::AttrCalc);
    hasEnded = true;
  }
  return hasEnded;
}

// Deals what is left of a buff over time at once, then ends it. The buff stays in the list,
// marked, until the next update drops it.
void BuffMgr::FastForwardAndTerminate(Ptr<Buff> ended, Fp valueMul) {
  FSP_TRACK(394, valueMul);
  const Ref<Buff> buff(ended);
  if (!buff || buff->LogicList.empty()) return;
  if (buff->HasLogicFlag(BuffLogicFlag::DOT)) {
    const Fp interval = buff->Config->LogicArray[0]->OverTimeUpdateIntervalFp;
    Fp total;
    // With strength 10, interval 1, duration 3 and 1 already elapsed, two steps give a total of
    // 20. The time moves on with each step, so the strength is calculated anew for each. An
    // interval of zero would never reach the end, hence the check.
    while (interval > Fp::Zero && buff->TimeEllapsed < buff->Duration()) {
      total += buff->RecalculateStrength() * interval;
      buff->TimeEllapsed += interval;
    }
    for (size_t i = 0; i < buff->LogicList.size(); ++i) {
      const Ref<BuffLogic> logic = buff->LogicList[i];
      if (!logic) continue;
      const BuffLogicConf& conf = *buff->Config->LogicArray[i];
      // LogicList and LogicArray share their indexes, so an empty effect is skipped without
      // shifting the rest. A constant of 2 plus 1 per stack at 3 stacks gives 5; with a total of
      // 20 and valueMul 1 the effect deals 100.
      const Fp value = conf.ValueConstFp + conf.ValueAddForStackFp * buff->Stack();
      logic->ProcResultImmediateByTotalValueMultipleTime(value * total * valueMul);
    }
  }
  buff->Terminate(true);
  if (!buff->HasLogicFlag(BuffLogicFlag::AttrCalc)) return;
  refreshAttr();
  buffChangedPostRefresh();
}

// ---- Sums and displays

void BuffMgr::refreshAttr() {
  FSP_TRACK(395, m_BuffList.Count());
  // Always summed from zero, so no buff counts twice and an ended one leaves nothing behind.
  BuffAttr.SetZero();
  for (const Ref<Buff>& buff : m_BuffList) {
    if (buff->Destroyed || !buff->Config) continue;
    for (const Ref<BuffLogic>& logic : buff->LogicList) {
      if (logic) logic->CalcWithBuffAttributes(BuffAttr);
    }
  }
  Owner->Attr->RefreshWithBuffAttr(&BuffAttr);
  m_AttrNeedRefresh = false;
}

void BuffMgr::buffChangedPostRefresh() {
  refreshUIDisplay();
  Owner->BuffChangedPostRefresh();
  m_BuffChanged = false;
}

void BuffMgr::refreshUIDisplay() {
  BuffAttr.HeadText.clear();
  int lines = 0;
  for (const Ref<Buff>& buff : m_BuffList) {
    if (buff->Destroyed || !buff->Config || buff->Config->DisplayConf.HeadText.empty()) continue;
    // The fourth text ends the walk; those of the buffs in front win.
    if (++lines > maxHeadLines) return;
    if (lines > 1) BuffAttr.HeadText += '\n';
    BuffAttr.HeadText += buff->Config->DisplayConf.HeadText;
  }
}

void BuffMgr::refreshOutputStatusPerFrame() {
  BarStatus.SetZero();
  for (const Ref<Buff>& buff : m_BuffList) {
    if (buff->Destroyed || buff->IsEnded() || !buff->Config) continue;
    const BuffUIDisplayConf& display = buff->Config->DisplayConf;
    if (display.WarningBarValueType == BuffUIWarningBarValueType::None) continue;
    const bool isStack = display.WarningBarValueType == BuffUIWarningBarValueType::Stack;
    // There is one bar, and the first running buff that wants it gets it. A stack of 2500 fills a
    // quarter of 10000; inverted, it shows 7500.
    BarStatus.WarningBarV = isStack ? Fp(buff->Stack()) : buff->TimeRemain();
    BarStatus.WarningBarVMax = isStack ? fullStackBar : buff->StartParam.Duration;
    if (display.WarningFillInvert) BarStatus.WarningBarV = BarStatus.WarningBarVMax - BarStatus.WarningBarV;
    BarStatus.WarningBarColor = display.WarningBarColor;
    return;
  }
}

}  // namespace zarn
