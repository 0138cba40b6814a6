/*
 * Puts into words what is on the screen, in the battle and in the air, and finds the point of the
 * picture that a place means. Surfaces lists windows from the bottom to the top; the description
 * follows that order, while the search for a place goes from the top. Paths are printed in the
 * form in which FindPlace takes them. Everything is read from the live game at each call, and
 * nothing is kept.
 */
#include "by_hand/screen_text.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "app/audio/sonatom_source_ex.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/ui/window/ui_window_base.h"
#include "engine/core/format.h"
#include "engine/core/type.h"
#include "engine/gfx/camera.h"
#include "engine/gfx/screen.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/selectable.h"
#include "engine/ui/graphics/label.h"

namespace zarn {
namespace {

// The windows that are open, and canvases without one; the topmost last.
std::vector<Ptr<GameObject>> Surfaces() {
  std::vector<Ptr<Canvas>> roots = Canvas::Roots();
  // The layer decides before the order within it; canvases equal in both keep the order of Roots.
  std::ranges::stable_sort(
      roots, {}, [](const Ptr<Canvas>& root) { return std::pair(root->sortingLayerValue(), root->sortingOrder()); });
  std::vector<Ptr<GameObject>> surfaces;
  for (const Ptr<Canvas>& root : roots) {
    const auto windows = root->GetComponentsInChildren<Moxa::UI::UIWindowBase>();
    // A canvas with windows is replaced by them, each a surface of its own, so paths begin below
    // the window.
    if (windows.empty()) surfaces.push_back(&root->gameObject());
    for (const Ptr<Moxa::UI::UIWindowBase>& window : windows) surfaces.push_back(&window->gameObject());
  }
  return surfaces;
}

Vector2 MiddleOf(const RectTransform& element) {
  Vector3 middle = element.TransformPoint(element.rect().center());
  const Ptr<Canvas> canvas = element.GetComponentInParent<Canvas>();
  // With a camera the point is in the world and must be projected; without one it already counts
  // as pixels of the screen.
  if (const Ptr<Camera> camera = canvas ? canvas->rootCanvas()->eventCamera() : nullptr)
    middle = camera->WorldToScreenPoint(middle);
  // The engine counts y from below, places count it from above: 620 in a picture 720 high becomes
  // 100.
  return {middle.x, static_cast<float>(Screen::height()) - middle.y};
}

void Describe(const Transform& transform, const std::string& path, std::string& text) {
  for (int i = 0; i < transform.childCount(); ++i) {
    const Ptr<Transform> child = transform.GetChild(i);
    // Leaves out the whole subtree too, since nothing below an inactive object shows.
    if (!child->gameObject().activeSelf()) continue;
    const std::string childPath = path + child->name();
    const auto element = dynamic_cast<const RectTransform*>(child.Get());
    const Ptr<Selectable> control = child->GetComponent<Selectable>();
    const Ptr<Label> label = child->GetComponent<Label>();
    // Other objects get no line of their own, but their children are still visited and carry their
    // names: Fight inside Menu is listed as Menu/Fight.
    if (element != nullptr && (control || (label && !label->text().empty()))) {
      const Vector2 middle = MiddleOf(*element);
      text += Format("  {0} {1:F0},{2:F0}", childPath, middle.x, middle.y);
      if (control) text += Format(" {0}{1}", TypeOf(*control)->fullName, control->IsInteractable() ? "" : " (disabled)");
      if (label) text += " \"" + label->text() + "\"";
      text += "\n";
    }
    Describe(*child, childPath + "/", text);
  }
}

std::string NameOf(const ActorBase& actor) {
  return actor.ActorName().empty() ? std::to_string(actor.BaseID()) : actor.ActorName();
}

std::string Describe(ActorBase& actor) {
  const Fp2 place = actor.PositionFp();
  std::string text =
      Format("  {0} at {1:F2} {2:F2}", NameOf(actor), static_cast<float>(place.x), static_cast<float>(place.y));
  // Only the sign counts, and zero passes for right.
  text += actor.DirFp() < Fp::Zero ? ", to the left" : ", to the right";
  if (actor.Attr)
    text += Format(", {0:F0} HP ({1:P0})", static_cast<float>(actor.Attr->HP()), static_cast<float>(actor.Attr->HPR()));
  if (actor.ActionMgr)
    text += Format(", {0} for {1:F2} s", actor.ActionMgr->CurrentActionName(), static_cast<float>(actor.ActionMgr->Time));
  if (!actor.BuffMgr) return text + "\n";
  for (const Ref<Buff>& buff : actor.BuffMgr->m_BuffList) {
    text += Format(", {0} for {1:F1} s more", buff->Idx(), static_cast<float>(buff->TimeRemain()));
  }
  return text + "\n";
}

std::string OriginOf(const Ptr<SoundSource>& source) {
  if (!source) return ", of nobody any more";
  const auto lent = dynamic_cast<const Moxa::Sonavox::SonatomSourceEx*>(source.Get());
  const Ptr<ActorModel> actor = lent != nullptr && lent->Target ? lent->Target->GetComponent<ActorModel>() : nullptr;
  // The most telling name wins: the actor who owns the model, else the object that the source was
  // lent to, else the source itself.
  const std::string owner = actor && actor->m_Owner           ? NameOf(*actor->m_Owner)
                            : lent != nullptr && lent->Target ? lent->Target->name()
                                                              : source->name();
  // A place means something only for sounds that come from a point in space.
  if (!source->is3D) return ", of " + owner;
  const Vector3 place = source->transform().position();
  return Format(", of {0} at {1:F2} {2:F2}", owner, place.x, place.y);
}

}  // namespace

std::string DescribeScreen() {
  std::string text = Scene::Active()->name() + "\n";
  for (const Ptr<GameObject>& surface : Surfaces()) {
    text += surface->name() + "\n";
    Describe(surface->transform(), "", text);
  }
  return text;
}

std::string DescribeBattle() {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle) return "no battle\n";
  std::string text = Format("{0}, {1:F2} s\n", EnumName(battle->BattleState), battle->FightTime());
  for (const Ref<ActorBase>& actor : battle->PlayerObjMgr->ActorList) text += Describe(*actor);
  // Bullets are described as actors are; parts that one lacks, such as attributes or buffs, are
  // left out.
  for (const Ref<BulletObj>& bullet : battle->BulletMgr->BulletList) text += Describe(*bullet);
  return text;
}

std::string DescribeSounds(PlaybackId after) {
  const Ptr<AudioEngine> engine = AudioEngine::Instance();
  std::string text;
  for (const AudioEngine::Sound& sound : engine ? engine->Sounds() : std::vector<AudioEngine::Sound>()) {
    // Lets a caller who passes the last id that it knows get only newer sounds.
    if (sound.id <= after) continue;
    // Full volume 1 is 0.0 dB and 0.5 is -6.0. Zero has no logarithm, hence the word.
    const auto decibels = [](float volume) { return volume > 0 ? Format("{0:F1}", 20 * std::log10(volume)) : "silent"; };
    text += "  " + sound.cue;
    // Sounds without a positive length are listed without one; 1500 milliseconds read as 1.50 s.
    if (sound.milliseconds > 0) text += Format(" for {0:F2} s", static_cast<double>(sound.milliseconds) / 1000);
    text += Format(", left {0}, right {1} dB", decibels(sound.left), decibels(sound.right));
    text += OriginOf(sound.source) + "\n";
  }
  return text;
}

bool IsWindowOpen(const std::string& name) {
  return std::ranges::any_of(Surfaces(), [&](const Ptr<GameObject>& surface) { return surface->name() == name; });
}

Vector2 FindPlace(const std::string& place) {
  Vector2 point;
  char comma = 0;
  // "640,360" is a point already and needs no window; a name fails at the first number and is
  // searched for below.
  if (std::istringstream text(place); text >> point.x >> comma >> point.y && comma == ',') return point;
  const std::vector<Ptr<GameObject>> surfaces = Surfaces();
  bool isHidden = false;
  // From the top, so if two windows have such a part, the upper one is meant.
  for (auto surface = surfaces.rbegin(); surface != surfaces.rend(); ++surface) {
    const Ptr<Transform> found = (*surface)->transform().Find(place);
    const auto element = dynamic_cast<const RectTransform*>(found.Get());
    if (element == nullptr) continue;
    if (element->gameObject().activeInHierarchy()) return MiddleOf(*element);
    // The search goes on, as a lower window may show a part of the same path; the flag only
    // chooses the message.
    isHidden = true;
  }
  throw ArgumentError(place + (isHidden ? " is hidden" : " is in no window"));
}

}  // namespace zarn
