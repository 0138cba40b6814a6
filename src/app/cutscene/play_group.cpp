/*
 * Plays the cutscenes below a container as one group, each after its own delay. Init collects and
 * sorts them and works out the delays from the play mode, so a member's place in the list decides
 * when it starts. Play resets them all and starts the clock, Update advances it, and CheckStarts
 * launches whatever is due and notices the end. Play does not collect members itself, so Prepare
 * has to come first.
 */
#include "app/cutscene/play_group.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/number.h"
#include "framework/time/clocks.h"

namespace zarn::Vantor {
namespace {

// "Item10" has 10, "Header" -1.
int32_t SerialNumber(const std::string& name) {
  const size_t first = name.find_first_of("0123456789");
  if (first == std::string::npos) return -1;
  // If the name ends in digits the search returns npos, which the min turns into the length. Only
  // the first run counts: "Item10_2" gives 10.
  const size_t end = std::min(name.find_first_not_of("0123456789", first), name.size());
  return ParseInt(std::string_view(name).substr(first, end - first)).value_or(-1);
}

void Warn(const char* text) { Log(LogLevel::Warning, "Cutscene", text); }

}  // namespace

// ---- Members

void CutScenePlayGroup::Init() {
  // Set even if there is no container, so after that only Prepare(true) looks again.
  m_inited = true;
  Halt();
  m_cutScenes.clear();
  if (!Container) return;
  for (const Ptr<Cutscene>& cutscene : Container->GetComponentsInChildren<Cutscene>(true)) {
    const GameObject& object = cutscene->gameObject();
    const bool isOther = PickMode == EPickMode::NodeName && !PickName.empty() && object.name() != PickName;
    if (!object.activeInHierarchy() || !cutscene->GroupControl || isOther) continue;
    const Vector3 place = object.transform().position();  // in whole units: those of a row may differ a little
    m_cutScenes.push_back({.cutscene = cutscene,
                           .X = TruncToInt32(place.x),
                           .Y = TruncToInt32(place.y),
                           .Index = SerialNumber(object.name())});
  }
  Sort();
  SetDelays();
}

void CutScenePlayGroup::Sort() {
  if (OrderMode == EOrderMode::NodeNameSerialNumber) {
    // Names without a number have -1 and come first. The sort is stable, so equal members keep the
    // order in which they were found.
    std::ranges::stable_sort(m_cutScenes, {}, &Member::Index);
  } else if (OrderMode == EOrderMode::TransformPos) {
    // Higher places come first, and within a row those further left.
    std::ranges::stable_sort(m_cutScenes,
                             [](const Member& a, const Member& b) { return a.Y != b.Y ? a.Y > b.Y : a.X < b.X; });
  }
}

// ---- Delays

float CutScenePlayGroup::GetDelayTime(int32_t step) const {
  const auto count = static_cast<float>(step);
  // Sums the first intervals, each longer than the last by the change: with 1 and 0.5, three steps
  // take 1 + 1.5 + 2 = 4.5. With no change it is a plain product, and the division below is not
  // reached.
  const auto sum = [&](float steps) { return IntervalTime * steps + IntervalTimeChange * (steps - 1) * steps / 2; };
  if (IntervalTimeChange >= 0) return sum(count);
  const float shrinking = (IntervalTime - MinIntervalTime) / -IntervalTimeChange;  // so many steps
  // Once the interval has shrunk to the minimum it stays there. With 1, a change of -0.25 and a
  // minimum of 0.5, it shrinks for 2 steps, so 4 steps take 1.75 + 2 * 0.5 = 2.75.
  return shrinking >= count ? sum(count) : sum(shrinking) + MinIntervalTime * (count - shrinking);
}

int32_t CutScenePlayGroup::Rows() const {
  // Rounds up, so a last row that is not full counts: 10 members in 4 columns make 3 rows. Without
  // either count the result is 0.
  return RowCount > 0 ? RowCount : ColCount > 0 ? (m_cutScenes.Count() + ColCount - 1) / ColCount : 0;
}
int32_t CutScenePlayGroup::Columns() const {
  return ColCount > 0 ? ColCount : RowCount > 0 ? (m_cutScenes.Count() + RowCount - 1) / RowCount : 0;
}

template <class F> void CutScenePlayGroup::DelayBySteps(F&& stepOf) {
  for (int32_t i = 0; i < m_cutScenes.Count(); ++i) m_cutScenes[i].DelayTime = GetDelayTime(stepOf(i));
}

void CutScenePlayGroup::SetDelays() {
  switch (PlayMode) {
    case EPlayMode::OneByOne: IsGrid ? DelayInGrid() : DelayInLine(); break;
    case EPlayMode::RowByRow:
      DelayBySteps([&](int32_t i) { return StartFromTop ? Div(i, Columns()) : Rows() - 1 - Div(i, Columns()); });
      break;
    case EPlayMode::ColByCol:
      DelayBySteps([&](int32_t i) { return StartFromLeft ? Mod(i, Columns()) : Columns() - 1 - Mod(i, Columns()); });
      break;
    case EPlayMode::CornerToCorner: DelayFromCorner(); break;
    case EPlayMode::MiddleToSide: DelayFromMiddle(); break;
  }
  // The latest start plus the length of the first member's cutscene; the delays must be set by
  // now.
  Duration = 0;
  for (const Member& member : m_cutScenes) Duration = std::max(Duration, member.DelayTime);
  if (!m_cutScenes.empty()) Duration += m_cutScenes.front().cutscene->length();
}

void CutScenePlayGroup::DelayInLine() {
  float delay = 0, interval = IntervalTime;
  for (int32_t i = 0; i < m_cutScenes.Count(); ++i) {
    // The delay is stored before the interval is added, so the first one starts at 0. If the order
    // is reversed, that is the last member.
    m_cutScenes[PositiveOrder ? i : m_cutScenes.Count() - 1 - i].DelayTime = delay;
    delay += interval;
    interval = std::max(MinIntervalTime, interval + IntervalTimeChange);
  }
}

void CutScenePlayGroup::DelayFromMiddle() {
  const int32_t last = m_cutScenes.Count() - 1;
  float delay = 0, interval = std::max(MinIntervalTime, IntervalTime);
  for (int32_t i = 0; i < (last + 2) / 2; ++i) {
    // Each round sets a pair that mirrors around the middle. Of 5 members these are 2 alone, then
    // 1 and 3, then 0 and 4; of 4 they are 1 and 2, then 0 and 3. Without PositiveOrder it goes
    // from the ends inwards.
    const int32_t low = PositiveOrder ? last / 2 - i : i;
    m_cutScenes[low].DelayTime = m_cutScenes[last - low].DelayTime = delay;
    delay += interval;
    interval = std::max(MinIntervalTime, interval + IntervalTimeChange);
  }
}

void CutScenePlayGroup::DelayInGrid() {
  const int32_t rows = Rows(), columns = Columns();
  // Guards the divisions below; the delays are then left as they were.
  if (rows <= 0 || columns <= 0) return Warn("CutScenePlayGroup OneByOne Grid Requires RowCount or ColCount");
  DelayBySteps([&](int32_t i) {
    const int32_t row = StartFromTop ? i / columns : rows - 1 - i / columns;
    const int32_t column = StartFromLeft ? i % columns : columns - 1 - i % columns;
    // Numbers the cells along rows or down columns. In 2 rows of 3, member 4 is at row 1, column
    // 1: step 4 along rows, step 3 down columns.
    return MoveAlongRow ? row * columns + column : column * rows + row;
  });
}

void CutScenePlayGroup::DelayFromCorner() {
  if (RowCount <= 0) return Warn("CutScenePlayGroup CornerToCorner Requires RowCount");
  const int32_t columns = ColCount > 0 ? ColCount : m_cutScenes.Count() / RowCount;
  if (columns != RowCount) return Warn("CutScenePlayGroup CornerToCorner Requires RowCount == ColCount");
  DelayBySteps([&](int32_t i) {
    const int32_t row = StartFromTop ? i / RowCount : RowCount - 1 - i / RowCount;
    const int32_t column = StartFromLeft ? i % RowCount : RowCount - 1 - i % RowCount;
    // Members equally far from the corner, by the larger of the two distances, start together: in
    // a 3 by 3 grid, member 5 at row 1, column 2 starts at step 2.
    return std::max(row, column);
  });
}

// ---- Playing

void CutScenePlayGroup::Prepare(bool force) {
  if (force || !m_inited) Init();
}

void CutScenePlayGroup::PrepareAndPlay(bool force) {
  Prepare(force);
  Play();
}

void CutScenePlayGroup::Halt() {
  // A negative time marks the group as not playing; Update returns at once on it.
  m_startPassTime = -1;
  IsActive = false;
}

void CutScenePlayGroup::Play() {
  for (size_t i = 0; i < m_cutScenes.size(); ++i) {
    m_cutScenes[i].Played = m_cutScenes[i].Finished = false;
    if (const Ptr<Cutscene> cutscene = m_cutScenes[i].cutscene) cutscene->ResetToBegin(SectionName);
  }
  m_startPassTime = 0;
  IsActive = true;
  // Checks right away, so members without a delay need not wait for the next Update. A group
  // without members ends within this call.
  CheckStarts();
}

void CutScenePlayGroup::Update() {
  if (m_startPassTime < 0) return;
  m_startPassTime += Moxa::GameTime::deltaTime();
  CheckStarts();
}

void CutScenePlayGroup::CheckStarts() {
  bool isDone = true;
  for (size_t i = 0; i < m_cutScenes.size(); ++i) {
    Member& member = m_cutScenes[i];
    const Ptr<Cutscene> cutscene = member.cutscene;
    if (!cutscene || member.Finished) continue;
    if (member.Played) {
      // Once seen inactive, a member stays finished, even if something plays its cutscene again.
      member.Finished = !cutscene->isActive();
      isDone = isDone && member.Finished;
      continue;
    }
    isDone = false;
    if (member.DelayTime > m_startPassTime) continue;
    // Set before the cutscene starts, so that a call back into this method does not start it
    // twice.
    member.Played = true;
    if (SectionName.empty()) cutscene->Play();
    else cutscene->PlaySection(SectionName);
  }
  if (!isDone) return;
  // Halts before the event, so that a listener can call Play again without having its new run
  // cancelled.
  Halt();
  OnPlayEnd.Raise(true);
}

void CutScenePlayGroup::Stop() {
  Halt();
  // Members that have not started yet are left alone. The loop runs over a copy, so the list may
  // change while a cutscene is being stopped.
  for (const Member& member : List<Member>(m_cutScenes)) {
    if (member.Played && member.cutscene) member.cutscene->Stop(Cutscene::StopMode::Hold);
  }
  OnPlayEnd.Raise(false);
}

void CutScenePlayGroup::Rewind() {
  for (const Member& member : List<Member>(m_cutScenes)) {
    // Touches only members that have started, and leaves the group's clock as it is.
    if (member.Played && member.cutscene) member.cutscene->Rewind();
  }
}

void CutScenePlayGroup::Complete() {
  Halt();
  for (const Member& member : List<Member>(m_cutScenes)) {
    if (!member.cutscene) continue;
    // A member still waiting for its delay is started first, so that it too goes through the stop
    // below. OnPlayEnd is not raised here, unlike in Stop.
    if (!member.Played) member.cutscene->Play();
    member.cutscene->Stop(Cutscene::StopMode::SkipRewindNoUndo);
  }
}

}  // namespace zarn::Vantor
