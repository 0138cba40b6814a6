/*
 * Shows a player's inputs on a ring of markers, each playing an effect for its letter and state.
 * In here m_currentIndex only counts up, and MarkerOf folds it onto the nodes that Awake
 * collected, so Awake has to run first. m_lastFailIndex bounds how far back a failure restyles,
 * while m_matchStart and m_matchEnd keep a whole match out of that. New states go through
 * SetVFXState, which replaces the running effect.
 */
#include <algorithm>

#include "app/battle/player/player_instruction_match.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"

namespace zarn {
namespace {

constexpr int32_t usualMarkers = 8;

// Normal has no case of its own and falls to '1'.
char StateDigit(EVFXType type) {
  switch (type) {
    case EVFXType::Success: return '2';
    case EVFXType::Fail: return '3';
    case EVFXType::Match: return '4';
    default: return '1';
  }
}

// The effects are named otherwise than the letters.
char SuffixFor(char letter) {
  switch (letter) {
    case 'a': return 'd';
    case 'd': return 'a';
    case 's': return 'c';
    case 'w': return 'b';
    default: return 0;
  }
}

void StopEffect(PlayerUIInstructionMatch::VFXNode& marker) {
  if (marker.effect) marker.effect->Stop();
  marker.effect = nullptr;
  marker.VFXType = EVFXType::None;
}

}  // namespace

void PlayerUIInstructionMatch::Awake() {
  // There must be at least one marker, since MarkerOf divides by this count.
  if (InstructionCount < 1) InstructionCount = usualMarkers;
  const Ptr<GameObject> first = &transform().GetChild(0)->gameObject();
  while (transform().childCount() < InstructionCount) Instantiate(first, &transform());
  // Kept in a list because AddInstruciton reorders the children, after which GetChild(i) need no
  // longer be marker i.
  for (int32_t i = 0; i < InstructionCount; ++i) m_vfxNodes.push_back({.Node = &transform().GetChild(i)->gameObject()});
}

void PlayerUIInstructionMatch::ResetUI() {
  for (VFXNode& marker : m_vfxNodes) {
    StopEffect(marker);
    marker.Node->SetActive(false);
  }
}

void PlayerUIInstructionMatch::AddInstruciton(char letter, bool success, int32_t successLength) {
  GameObject& node = *MarkerOf(++m_currentIndex).Node;
  node.SetActive(true);
  node.transform().SetAsLastSibling();  // in front of the others
  if (!success) return DoMatchFail(letter);
  SetVFXState(m_currentIndex, EVFXType::Success, letter);
  if (successLength != 0) RematchInstcution(successLength);
}

// The length leaves out the newest input: at index 10 with length 3, markers 7 to 9 turn to
// Success beside 10, and the last failure moves to 6.
void PlayerUIInstructionMatch::RematchInstcution(int32_t length) {
  m_lastFailIndex = m_currentIndex - length - 1;
  for (int32_t i = m_currentIndex - length; i < m_currentIndex; ++i) {
    if (MarkerOf(i).VFXType != EVFXType::Success) SetVFXState(i, EVFXType::Success, 0);
  }
}

// What was a whole match stays one.
void PlayerUIInstructionMatch::DoMatchFail(char letter) {
  for (int32_t i = m_currentIndex; i > m_lastFailIndex; --i) {
    if (m_currentIndex - m_lastFailIndex >= InstructionCount) m_lastFailIndex = m_currentIndex - usualMarkers;
    if (i >= m_matchStart && i <= m_matchEnd) continue;
    // The input right after a whole match is shown as Normal: with a match at 3 to 5, a miss at 6
    // is no Fail, but one at 7 is.
    const bool isFail = i == m_currentIndex && i != m_matchEnd + 1;
    SetVFXState(i, isFail ? EVFXType::Fail : EVFXType::Normal, i == m_currentIndex ? letter : '\0');
  }
  m_lastFailIndex = m_currentIndex;
}

void PlayerUIInstructionMatch::SaveSuccessfulMatch(int32_t length) {
  // Only what still shows Match is taken back, for a later input may have reused the marker.
  for (int32_t i = m_matchStart; m_matchStart >= 0 && i <= std::min(m_matchEnd, m_lastFailIndex); ++i) {
    if (MarkerOf(i).VFXType == EVFXType::Match) SetVFXState(i, EVFXType::Normal, 0);
  }
  // With the last failure at 4 and a length of 3, the match covers 5 to 7.
  m_matchStart = m_lastFailIndex + 1;
  m_matchEnd = m_lastFailIndex + length;
  for (int32_t i = m_matchStart; i <= m_matchEnd; ++i) SetVFXState(i, EVFXType::Match, 0);
}

PlayerUIInstructionMatch::VFXNode& PlayerUIInstructionMatch::MarkerOf(int32_t index) {
  // In C++ -1 % 8 is -1, which the next line turns into 7; an index of 9 gives 1.
  const int32_t place = index % InstructionCount;
  return m_vfxNodes[static_cast<size_t>(place < 0 ? place + InstructionCount : place)];
}

void PlayerUIInstructionMatch::SetVFXState(int32_t index, EVFXType type, char letter) {
  VFXNode& marker = MarkerOf(index);
  StopEffect(marker);
  // A letter of 0 keeps the direction the marker had. An 'a' with Success leads to
  // "Role/Rc/rc_button_002d".
  const char suffix = letter == 0 ? marker.VfxDirSuffix : SuffixFor(letter);
  if (suffix != 0) marker.VfxDirSuffix = suffix;
  std::string name = std::string("Role/Rc/rc_button_00") + StateDigit(type);
  if (suffix != 0) name += suffix;
  // Recorded before the manager is asked for, so the state holds even where no effect can be
  // played.
  marker.VFXType = type;
  const auto effects = Moxa::VFX::VFXManager::Instance();
  if (!effects) return;
  EffectPlayParamEx param;
  param.name = name;
  param.target = &marker.Node->transform();
  param.bind = true;
  marker.effect = effects->PlayEffect(param);
}

}  // namespace zarn
