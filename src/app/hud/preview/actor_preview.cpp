/*
 * Turns a config row or a live actor into a look and stands a view with that look under a control,
 * in a menu or a story. The CopyFrom functions fill an ActorPreviewData; Rebuild then finds the
 * action group by the logic name, makes a preview and passes both to its Init, which applies them
 * to the visual. A control starts dirty, so its first Update builds the view, but in stories this
 * happens only with AutoInit. Changing the data marks nothing dirty: it shows after the next
 * Rebuild or, in stories, Refresh.
 */
#include "app/hud/preview/actor_preview.h"

#include <cmath>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/view/actor_visual_skelda.h"
#include "app/battle/actor/view/palette_frame_visual.h"
#include "app/battle/overhead/battle_ui_player_status.h"
#include "app/battle/player/player_ui_info_board.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/window/ui_manager.h"
#include "app/ui/world/ui_bridge.h"
#include "app/vfx/tinter/material_collector.h"
#include "config/message_type.h"
#include "config/xlsx/bullet_config.h"
#include "config/xlsx/hero_config.h"
#include "config/xlsx/monster_config.h"
#include "config/xlsx/render_config.h"
#include "engine/anim/skeleton/skeleton_animation.h"
#include "engine/core/frame_time.h"
#include "engine/core/text.h"
#include "engine/ui/graphics/ui_mesh.h"
#include "framework/debug/log_tool.h"
#include "math/support/param_set.h"

namespace zarn {
namespace {

using ESortingLayer = LayerHelper::ESortingLayer;

// Compares with the reflected names of the enum, so "midactor" finds MidActor. Unknown names end
// there as well.
ESortingLayer LayerOfName(const std::string& name) {
  for (const Enumerator& layer : TypeOf<ESortingLayer>().enumerators) {
    if (EqualsIgnoreCase(layer.name, name)) return static_cast<ESortingLayer>(layer.value);
  }
  return ESortingLayer::MidActor;
}

// _UNLIT is asked first and wins when both keywords are on. With neither, the actor is lit as a
// role.
ActorLitType LitTypeOf(const Material& material) {
  if (material.IsKeywordEnabled("_UNLIT")) return ActorLitType::Unlit;
  return material.IsKeywordEnabled("_USE_SCENE_LIGHT") ? ActorLitType::Scene : ActorLitType::Role;
}

}  // namespace

// The logic name is kept even if no such group exists; AnimName then stays as it was, as it does
// for a group without actions.
void ActorAnimationPreview::Init(const std::string& logicName) {
  LogicName = logicName;
  Ptr<ActionLogicGroup> group;
  if (ActionLogicGroup::TryGet(logicName, group) && !group->Actions().empty()) AnimName = group->Actions()[0]->Animate;
}

// ---- What is shown

void ActorPreviewData::TakeLook(const std::string& logic, float scale, uint32_t id) {
  // These are defaults for the CopyFrom functions to overwrite, so they call this first. A
  // monster's row, for one, replaces LitType and CastShadow afterwards.
  ActorAnim->Init(logic);
  Scale = scale;
  MaterialOverrideID = static_cast<int32_t>(id);
  LitType = ActorLitType::Role;
  CastShadow = true;
}

Ptr<ActorPreviewData> ActorPreviewData::CopyFrom(const HeroConfigRow& row) {
  TakeLook(row.LogicRes(), row.Scale(), row.Id());
  Skin = row.Skin().Count() > 0 ? row.Skin()[0] : "default";
  Width = row.Colwidth();
  Height = row.Colheight();
  Layer = ESortingLayer::MidActor;
  // The config says the opposite of the flag: a hero with DontTurnOver gets SkeldaFlipX false.
  SkeldaFlipX = !row.RenderConf().DontTurnOver();
  return this;
}

// A bullet's row sets no Width or Height, so both keep what the data held before. Its view is
// never flipped at the start.
Ptr<ActorPreviewData> ActorPreviewData::CopyFrom(const BulletConfigRow& row) {
  TakeLook(row.LogicRes(), row.Scale(), row.Id());
  Skin = row.Skin();
  LayerHelper::Layers::TryParseSortingLayer(row.SortingLayer(), Layer);
  SkeldaFlipX = false;
  return this;
}

Ptr<ActorPreviewData> ActorPreviewData::CopyFrom(const MonsterConfigRow& row) {
  TakeLook(row.LogicRes(), row.Scale(), row.Id());
  Skin = row.Skin();
  Width = row.Width();
  Height = row.Height();
  LitType = static_cast<ActorLitType>(row.RenderConf().LitType());
  const ParamSet extra(row.ExtParams());
  // A negative index means the key is absent. Either key takes the shadow away by being there,
  // whatever its value.
  CastShadow = extra.FindIndexByKey("Trap") < 0 && extra.FindIndexByKey("Stuff") < 0;
  SkeldaFlipX = !row.RenderConf().DontTurnOver();
  Layer = LayerOfName(row.SortingLayer());
  return this;
}

// Copies as much as the actor can tell. Without a view nothing changes; without a renderer the
// skin, animation, scale and id are already taken, while layer, light and shadow stay as they
// were.
Ptr<ActorPreviewData> ActorPreviewData::CopyFrom(Ptr<ActorBase> actor) {
  const Ptr<ActorVisualBase> view = actor ? actor->Renderer() : nullptr;
  if (!view) return this;
  Skin = view->Skin();
  if (actor->ActionMgr) {
    if (const auto group = actor->ActionMgr->ActionGroup()) ActorAnim->LogicName = group->ActionLogicGroupName();
    ActorAnim->AnimName = actor->ActionMgr->CurrentActionName();
  }
  // The sign is dropped: a view scaled to -1.2 gives a preview scale of 1.2.
  Scale = std::abs(view->transform().localScale().y);
  MaterialOverrideID = actor->BaseID();
  const Ptr<Renderer> renderer = view->GetComponent<Renderer>();
  if (!renderer) return this;
  Layer = static_cast<ESortingLayer>(renderer->sortingLayerID);
  if (const Ref<Material> material = renderer->sharedMaterial()) LitType = LitTypeOf(*material);
  CastShadow = view->CastShadow();
  return this;
}

// Whatever isn't a record is taken for an actor. Records are told apart by the full name of their
// message type, and a table other than these three throws.
Ptr<ActorPreviewData> ActorPreviewData::CopyFromAny(const Any& source) {
  if (source.GetKind() != Any::Kind::Record) return CopyFrom(source.ToObject<ActorBase>());
  const google::protobuf::Message& row = MessageOf(source);
  const std::string_view table = source.ToRecord().type->fullName;
  if (table == "HeroConfig") return CopyFrom(HeroConfigRow(row));
  if (table == "BulletConfig") return CopyFrom(BulletConfigRow(row));
  if (table == "MonsterConfig") return CopyFrom(MonsterConfigRow(row));
  throw ConversionError(source.Describe() + " tells nothing of an actor's look");
}

// An id without a row leaves the data untouched, so the look set before remains. InitForMonster
// does the same.
void ActorPreviewData::InitForHero(int32_t heroId) {
  if (const HeroConfigRow row = Xlsx::HeroConfig().Get(static_cast<uint32_t>(heroId))) CopyFrom(row);
}

void ActorPreviewData::InitForMonster(int32_t monsterId) {
  if (const MonsterConfigRow row = Xlsx::MonsterConfig().Get(static_cast<uint32_t>(monsterId))) CopyFrom(row);
}

// ---- Its view

std::string ActorPreviewBase::GetValidateAnimation(const ActorPreviewData& data, const ActionLogicGroup& group) const {
  // The wanted name counts if the visual knows its duration, where -1 means it has no such
  // animation. After that "stand" and "born" are looked up as names of actions, and what is
  // returned is the animation they play. The group's first action is the last resort, and a group
  // without actions gives an empty name.
  const std::string& wanted = data.ActorAnim->AnimName;
  if (_visual && _visual->GetAnimationDuration(wanted) != -1) return wanted;
  for (const char* usual : {"stand", "born"}) {
    if (const auto action = group.FindAction(usual)) return action->Animate;
  }
  return group.Actions().empty() ? "" : group.Actions()[0]->Animate;
}

void ActorPreviewBase::Init(Ptr<ActorPreviewData> data, Ptr<ActionLogicGroup> group) {
  if (!_visual || !data || !group) return;
  // The group goes in first, because GetValidateAnimation below asks the visual for its
  // animations.
  _visual->Init(group);
  _visual->SetSkin(SkinReplaceInfo::ResolveFrom(data->Skin, data->MaterialOverrideID, {}));
  _visual->SetCurrentAnimation(GetValidateAnimation(*data, *group));
  _visual->SetLitType(data->LitType);
  _visual->SetCastShadow(data->CastShadow);
  transform().SetLocalPosition(data->InitPosOffset);
  transform().SetLocalScale({data->Scale, data->Scale, 1});
  _visual->SetSortingOrder(static_cast<int32_t>(data->Layer), 0);
}

Ptr<ActorVisualSkelda> SkeldaPreview::MyVisual() const { return Cast<ActorVisualSkelda>(_visual); }

void SkeldaPreview::Init(Ptr<ActorPreviewData> data, Ptr<ActionLogicGroup> group) {
  const auto view = MyVisual();
  // This is a starting value, so it has to be in place before the base Init sets up the visual.
  if (view && view->SkeletonAnim && data) view->SkeletonAnim->initialFlipX = data->SkeldaFlipX;
  ActorPreviewBase::Init(data, group);
}

Ptr<PaletteFrameVisual> PalettePreview::MyVisual() const { return Cast<PaletteFrameVisual>(_visual); }

// ---- In menus

Ptr<ActorVisualBase> ActorPreviewControl::Visual() const { return PreviewInstance ? PreviewInstance->Visual() : nullptr; }

// Null if the data, the resource manager, the group or the preview component is missing. The group
// decides between the skeleton and the palette template.
Ptr<ActorPreviewBase> ActorPreviewControl::CreatePreview(Ptr<ActorPreviewData> data, Ptr<Transform> parent, int32_t) {
  Ptr<ActionLogicGroup> group;
  const auto resources = ActorResourceManager::Instance();
  if (!data || !resources || !ActionLogicGroup::TryGet(data->ActorAnim->LogicName, group)) return {};
  const Ptr<GameObject> made = resources->CreatePreview(group->IsSkelda());
  const auto preview = made ? made->GetComponent<ActorPreviewBase>() : nullptr;
  if (!preview) return {};
  Transform& place = made->transform();
  // The reset has to come before Init: that writes the offset and scale of the data to this same
  // transform, and a later reset would wipe them out.
  place.SetParent(parent, false);
  place.SetLocalPosition({});
  place.SetLocalRotation({});
  place.SetLocalScale({1, 1, 1});
  preview->Init(data, group);
  return preview;
}

// The old view goes first, so if the new one can't be made, none is left.
void ActorPreviewControl::Rebuild() {
  DestroyInstance();
  PreviewInstance = CreatePreview(PreviewData, &transform());
  if (IsUIMesh && Visual()) PlaceOnCanvas();
  // Cleared even when nothing was made, or Update would try again in every frame.
  dirty = false;
}

// Needs a visual, which Rebuild checks before the call.
void ActorPreviewControl::PlaceOnCanvas() {
  GameObject& view = Visual()->gameObject();
  const auto mesh = view.GetOrAddComponent<UIMesh>();
  const auto windows = Moxa::UI::UIManager::Instance();
  const Ptr<Canvas> canvas = windows ? windows->CanvasRoot() : nullptr;
  const float unit = canvas ? canvas->referencePixelsPerUnit : 100;
  // World units become canvas units: at 100 pixels per unit, an actor 2 units high takes up 200.
  // The control itself is scaled, not the preview, whose own scale comes from the data.
  transform().SetLocalScale({unit, unit, 1});
  view.GetOrAddComponent<Moxa::VFX::MaterialCollector>()->InitMaterialCache(false, true, true);
  // Clicks go through the picture to what lies behind it.
  mesh->raycastTarget = false;
  const auto skeleton = Cast<ActorVisualSkelda>(Visual());
  if (skeleton) skeleton->OverwriteUpdateMode(SkeletonUpdateMode::FullUpdate);  // its own renderer isn't seen
}

// Clearing the pointer makes Visual() null at once, which the other methods test for. A second
// call does nothing, so Clean and OnDestroy may both come here.
void ActorPreviewControl::DestroyInstance() {
  if (PreviewInstance) NamedObject::Destroy(&PreviewInstance->gameObject());
  PreviewInstance = nullptr;
}

// A pending rebuild comes first, so a new view already moves in the same frame. Without AutoUpdate
// the animation stands still until ManualSetTime moves it.
void ActorPreviewControl::Update() {
  if (dirty) Rebuild();
  if (!AutoUpdate || !Visual()) return;
  Visual()->UpdateAnimation(FrameTime::deltaTime);
  Visual()->SetLoop(true);
}

// Meant for AutoUpdate being off: otherwise the next Update moves the time on and turns looping
// back on.
void ActorPreviewControl::ManualSetTime(float seconds) {
  if (!Visual()) return;
  Visual()->SetAnimationTime(seconds);
  Visual()->SetLoop(false);
}

// ---- In stories

void ActorPreviewControlForTimeline::Rebuild() {
  ActorPreviewControl::Rebuild();
  if (!PreviewInstance) return;
  PreviewInstance->gameObject().SetName("ActorAnim");
  if (!Visual()) return;
  // The preview's Init has just sorted it by the data's layer with order 0. Stories want their own
  // order, so this must come after the base Rebuild.
  Visual()->SetSortingOrder(static_cast<int32_t>(ESortingLayer::MidActor), OrderInLayer);
  Visual()->gameObject().SetName("Renderer");
}

// Changes only the data; the view follows with Rebuild. Ids of 0 and below are ignored.
void ActorPreviewControlForTimeline::SetActorInfo(int32_t id, bool isActor) {
  if (id <= 0) return;
  if (isActor) PreviewData->InitForHero(id);
  else PreviewData->InitForMonster(id);
}

void ActorPreviewControlForTimeline::InitActorUI(Ptr<Camera>, Ptr<Camera>) {
  // Once the bridge has its instance, further calls do nothing, so a height changed later doesn't
  // move it.
  if (!UIBridge || UIBridge->GetInstance()) return;
  UIBridge->InitInstance();
  UIBridge->m_offHeight = 0;
  // Just above the head as it is drawn: a height of 1.8 at scale 1.5 gives 2.7.
  UIBridge->transform().SetLocalPosition({0, PreviewData->Height * PreviewData->Scale, 0});
  const Ptr<GameObject> made = UIBridge->GetInstance();
  const auto board = made ? made->GetComponent<PlayerUIInfoBoard>() : nullptr;
  if (!board) return;
  Parts::Show(board->MainStatus, false);
  Parts::Show(board->ImageBuffBarBG, false);
  Parts::Show(board->ImageDeadHpBG, false);
}

// Applies the data to the view that exists, without making a new one. That works only for the same
// actor.
void ActorPreviewControlForTimeline::Refresh() {
  if (!gameObject().activeInHierarchy() || !PreviewInstance || !Visual()) return;
  std::string& logic = PreviewData->ActorAnim->LogicName;
  if (Visual()->resName != logic) {
    // The name is a reference into the data, so this puts back the actor that the view shows.
    // Other changes wait for the next call; a different actor needs Rebuild.
    logic = Visual()->resName;
    Moxa::Debug::LogTool::LogWarning("ActorPreview", "建议使用<从表格中选取配置>切换角色");
    return;
  }
  Ptr<ActionLogicGroup> group;
  if (!ActionLogicGroup::TryGet(logic, group)) return;
  PreviewInstance->Init(PreviewData, group);
  // Init has set the order back to 0, so it is given again.
  Visual()->SetSortingOrder(static_cast<int32_t>(ESortingLayer::MidActor), OrderInLayer);
}

}  // namespace zarn
